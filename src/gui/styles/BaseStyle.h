#pragma once

#include "core/ResourceArchive.h"
#include "graphics/Cursor.h"
#include "graphics/Font.h"
#include "gui/styles/Style.h"

// The tables of a style, filled from its package: an XML definition with pictures, cursors and fonts.
class OxBaseStyle : public OxStyle {
public:
    static constexpr int MainColorCount = 4; // surfaces; titles and what is on; entry fields; values

    void LoadSettings(const OxXMLItem& newSettings) override;
    void SaveSettings(OxXMLItem& target) const override;
    void Load(OxWindows* newOwner) override;
    OxString TakeLoadError() override { return std::exchange(loadError, OxString()); }
    bool Configure(OxControl* parent) override;

    // Packages hold the user's colours and zoom, too. A new one and new colours take effect with the next
    // Load.
    void LoadResourcePackage(OxStream& stream);
    void SaveResourcePackage(OxStream& stream) { package.contents->SavePackage(stream); }
    void SetMainColors(const OxColor (&colors)[MainColorCount]);
    OxColor GetMainColor(int index) const { return mainColors[index]; }
    const OxString& GetPackageName() const { return package.name; }
    double GetZoomX() const { return zoomX; }
    double GetZoomY() const { return zoomY; }
    // A picture of the package, of the size for the user's zoom; returns how much larger it is than drawn.
    double LoadPicture(const OxString& id, OxBitmap& bitmap) const;

    OxBitmap* GetIcon(OxStdIcon id, const OxControl*, int) override { return &icons[id]; }
    OxBitmap* GetBitmap(OxStdBitmap id, const OxControl*, int) override { return &bitmaps[id]; }
    OxFont* GetFont(OxStdFont id, const OxControl*, int) override { return &fonts[id]; }
    OxCursor* GetCursor(OxStdCursor id, const OxControl*, int) override { return &cursors[id]; }
    OxColor GetColor(OxStdColor id, const OxControl* control, int state) const override;
    int GetMetric(OxStdMetric id) const override { return metrics[id]; }
    uint8_t GetTextShadowAlpha(const OxControl* control) const override;
    int ScaleX(int length) const override { return Scale(length, zoomX); }
    int ScaleY(int length) const override { return Scale(length, zoomY); }

    Point GetDefaultSize(const OxControl& control) const override;
    Point GetMinimalClientSize(OxControl& control) const override;
    Point GetOuterSize(const OxControl& control, Point clientSize) const override;
    int AddBorders(const OxControl& control, bool vertical, int length) const override;
    int SubtractBorders(const OxControl& control, bool vertical, int length) const override;
    OxRectangle GetContentRect(OxControl& control) const override;
    bool HitTest(const OxControl& control, int x, int y) const override;
    bool IsInCaption(const OxControl& control, int x, int y) const override;
    void PrepareControl(OxControl& control) override;

protected:
    static constexpr int TypeCount = OxControlType::GetCount();

    virtual void LoadDefinition(OxXMLItem& root); // throws when something is missing
    virtual int GetCaptionHeight(const OxControl& control) const = 0;
    virtual Point GetTypeBorders(OxControlType type) const = 0;

    // Lengths, angles and opacities that no look can have would make windows larger than any screen.
    static bool HasUsableNumbers(const OxXMLItem& item);
    Point GetBorders(const OxControl& control) const;
    double GetStateOpacity(int state) const; // 0..1

    // Takes the package for the next Load. When that fails, the one before comes back.
    struct Package {
        OxString name;
        OxOwnedPointer<OxResourceArchive> contents;
    };
    void SetPackage(Package newPackage);
    void SetEmbeddedPackage(); // the one inside the library
    void MakeRoom(OxStdMetric width, OxStdMetric height, const OxBitmap& picture);
    void SetLoadError(const OxString& name, const OxException& reason);

    Point defaultSizes[TypeCount], minimalSizes[TypeCount]; // only the default ones follow the zoom

private:
    void LoadSizes(OxXMLItem& root);
    void LoadMetrics(OxXMLItem& root);
    static int Scale(int length, double zoom)
    {
        return length > 0 ? std::max(1, (int)(length * zoom)) : (int)(length * zoom);
    }
    double FindPictureScale(const OxString& id) const;
    void LoadIcon(const OxString& id, OxBitmap& icon) const;
    void LoadIcons(OxXMLItem& root);
    void LoadFonts(OxXMLItem& root);
    bool LoadSystemFont(OxXMLItem& item, OxFont& font, double& height, double& width);
    void LoadCursors();
    void LoadColors(OxXMLItem& root);

    Package package, previousPackage; // fonts refer to the previous one until Load
    OxString loadError;
    double zoomX = 1, zoomY = 1;

    OxCursor cursors[OxStdCursor::GetCount()];
    OxFont fonts[OxStdFont::GetCount()];
    OxBitmap icons[OxStdIcon::GetCount()];
    OxBitmap bitmaps[OxStdBitmap::GetCount()];
    OxColor colors[OxStdColor::GetCount()];
    OxColor mainColors[MainColorCount];
    int metrics[OxStdMetric::GetCount()] = {};
    float disabledOpacity = 1, focusedOpacity = 1, hotOpacity = 1, pressedOpacity = 1;
    struct {
        int invert = -1; // whether the ground is light: 1 yes, 0 no, else as the parent's
        int textShadowAlpha = 100;
    } grounds[TypeCount];
};
