#pragma once

#include "core/OwnedPointer.h"
#include "core/Vector2D.h"
#include "graphics/Drawer.h"
#include "values/Enums.h"

#include <atomic>

class OxAlphaMask;
class OxBaseBitmap;
class OxContentData;
class OxSTML;
class OxXMLItem;

// Shared handle to what a control, a row or a caption shows. Copies share the record; the first change
// through a handle gives it a record of its own. Handles may be copied on any thread.
class OxContentDataRef {
public:
    OxContentDataRef() = default; // none
    OxContentDataRef(const OxContentDataRef& other);
    OxContentDataRef(OxContentDataRef&& other) noexcept : data(other.data) { other.data = nullptr; }
    ~OxContentDataRef() { Release(); }
    OxContentDataRef& operator=(OxContentDataRef other) noexcept;

    static OxContentDataRef FromText(const OxString& text, OxTextFlags textFlags = OxTextFlags::Middle);
    static OxContentDataRef FromLabel(const OxString& text) // one line
    {
        return FromText(text, OxTextFlags::Middle | OxTextFlags::SingleLine);
    }
    static OxContentDataRef FromImage(const OxBitmap* bitmap,
                                      OxStretchFlags imageFlags = {}); // the bitmap isn't taken
    static OxContentDataRef FromStdIcon(OxStdIcon icon, OxStretchFlags imageFlags = {});
    static OxContentDataRef FromTextAndIcon(const OxString& text, OxStdIcon icon); // the image at the left
    static OxContentDataRef FromTextAndBitmap(const OxString& text, OxStdBitmap bitmap);
    static OxContentDataRef FromTextAndMask(const OxString& text, const OxAlphaMask* mask, // not taken
                                            OxStdColor color = OxStdColor::Shape);
    static OxContentDataRef FromSTML(OxSTML* richText); // takes it
    static OxContentDataRef FromMarkup(const OxString& markup);

    explicit operator bool() const { return data; }
    const OxContentData* operator->() const { return data; }
    const OxContentData& operator*() const { return *data; }
    OxContentData& Change(); // for changes: makes the record private, or a new one
    void LoadFromXml(OxXMLItem& element);
    void Release();

    bool IsEmpty() const; // also when there is no record
    OxString GetText() const;

private:
    explicit OxContentDataRef(OxContentData* data) : data(data) {}

    OxContentData* data = nullptr;
};

OxContentDataRef OxLabel(const char* text); // one line, translated

// An object that a content shows in place of text and image. Sizes are without the content's borders.
class OxCustomContent : public OxObject {
public:
    using Data = OxContentData;
    using Size = OxVector2DT<int>;

    virtual OxCustomContent* Clone() const = 0;
    virtual void Draw(const Data& content, OxDrawer& drawer, const OxRectangle& rectangle) = 0;
    virtual Size Measure(const Data& content, OxDrawer& drawer) = 0; // without wrapping

    // Only what wraps has other sizes.
    virtual bool CanWrap() const { return false; }
    virtual int MinimalWidth(const Data& content, OxDrawer& drawer) { return Measure(content, drawer).x; }
    virtual int MinimalHeight(const Data& content, OxDrawer& drawer) { return Measure(content, drawer).y; }
    virtual Size SizeForWidth(const Data& content, OxDrawer& drawer, int /*width*/)
    {
        return Measure(content, drawer);
    }
    virtual int WidthForHeight(const Data& content, OxDrawer& drawer, int /*height*/)
    {
        return Measure(content, drawer).x;
    }
};

// What a content consists of.
struct OxContentFields {
    enum Kind : uint16_t { Text = 1, Image = 2, RichText = 4, OwnBorders = 8 };
    enum Arrangement { ImageRight, ImageLeft, ImageBelow, ImageAbove };
    enum class ImageKind { Bitmap, Mask, StdIcon, StdBitmap, Provided };

    using DrawFunction = void (*)(const OxContentData& content, OxDrawer& drawer,
                                  const OxRectangle& rectangle);
    using TextProvider = OxString (*)(const OxContentData& content);
    using ImageProvider = const OxBitmap* (*)(const OxContentData& content); // null: none now

    uint16_t kinds = 0;
    uint8_t textAlpha = 255, imageAlpha = 255;
    OxStdColor maskColorIndex = OxStdColor::Shape;
    OxString text;
    TextProvider textProvider = nullptr; // in place of the text, whenever it is measured or drawn
    OxTextFlags textFlags = OxTextFlags::Middle;
    OxStdColor textColorIndex; // -1: textColor
    OxColor textColor;
    OxStdFont font{-1}; // -1: the control's
    OxStretchFlags imageFlags;
    ImageKind imageKind = ImageKind::Bitmap;
    union {
        const OxBitmap* bitmap = nullptr; // not owned
        const OxAlphaMask* mask;          // not owned; drawn in a colour of the style
        ImageProvider imageProvider;
        int standardImage;
    };
    int arrangement = ImageLeft;
    int imageSpace = 0;          // least room between image and text
    DrawFunction draw = nullptr; // in place of all the others
    OxSTML* richText = nullptr;  // owned
    OxCustomContent* customContent = nullptr;
    int16_t borderX = 0, borderY = 0;
    uint8_t alignment = OxAlignment::Left | OxAlignment::Top; // of the whole; this one fills the rectangle
    bool ownsCustomContent = true;                            // copies have their own
    OxBitmap* ownedBitmap = nullptr; // deleted with the record; copies have their own
};

// What is shown: a text, an image, both side by side, a rich text, an object that draws itself, or what a
// function draws.
class OxContentData : public OxObject, public OxContentFields {
public:
    OxContentData() = default;
    OxContentData(const OxContentData& other);
    ~OxContentData() override { DeleteOwned(); }

    void Reset(); // the text colour, the borders and the alignment stay
    void SetText(const OxString& newText);
    void SetTextProvider(TextProvider provider);
    void SetImage(const OxBitmap* newBitmap); // not taken
    void TakeImage(OxBitmap* newBitmap);
    void SetMask(const OxAlphaMask* newMask); // not taken
    void SetImageProvider(ImageProvider provider);
    void SetStdIcon(OxStdIcon icon);
    void SetStdBitmap(OxStdBitmap newBitmap);
    void SetBorders(int x, int y);
    void SetSTML(OxSTML* newRichText); // takes it
    void SetSTMLText(const OxString& markup);
    void SetCustomContent(OxCustomContent* object, bool owned = true);
    void LoadFromXml(OxXMLItem& element);

    bool IsEmpty() const;
    bool CanWrap() const;
    OxString GetText() const;
    const OxBaseBitmap* GetImage(OxDrawer& drawer) const; // a mask or a bitmap, as `imageKind` says

    // Sizes with borders
    void Measure(OxDrawer& drawer, int& width, int& height) const; // without wrapping
    int MinimalWidth(OxDrawer& drawer) const;
    int MinimalHeight(OxDrawer& drawer) const;
    int HeightForWidth(OxDrawer& drawer, int width, int* usedWidth = nullptr) const;
    int WidthForHeight(OxDrawer& drawer, int height) const;
    void Draw(OxDrawer& drawer, const OxRectangle& rectangle) const;

private:
    friend class OxContentDataRef;
    using Point = OxVector2DT<int>;

    void DeleteOwned();
    void SetStandardImage(ImageKind kind, int index);
    bool IsVertical() const { return arrangement >= ImageBelow; }
    Point GetBorders(OxDrawer& drawer) const;
    Point GetImageSize(OxDrawer& drawer) const;
    int GetGap(OxDrawer& drawer) const;                 // between image and text; 0 unless there are both
    Point Join(OxDrawer& drawer, Point textSize) const; // size of the image and a text of that size
    void DrawTextAndImage(OxDrawer& drawer, const OxRectangle& rectangle, OxColor color) const;
    void DrawImage(OxDrawer& drawer, const OxRectangle& rectangle) const;

    std::atomic<int> references{1};
};
