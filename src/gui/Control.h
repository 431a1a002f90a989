#pragma once

#include "core/BorrowedPointer.h"
#include "core/Event.h"
#include "core/TagTable.h"
#include "graphics/Renderer.h"
#include "gui/Content.h"
#include "gui/ControlFlags.h"
#include "gui/SystemEvent.h"
#include "values/Enums.h"

class OxCaptionButton;
class OxControl;
class OxCursor;
class OxLayout;
struct OxLayoutSizes;
class OxStringList;
class OxStyle;
class OxWindowSystem;
class OxXMLItem;

using OxControlList = OxList<OxBorrowed<OxControl>>; // owns nothing

// Base of everything that is seen: controls form a tree, whose root is a window. Controls belong to the GUI
// thread; other threads post events or use an OxControlInvalidator. Sizes are in pixels, positions in a
// control count from its upper left corner, and both corners belong to a rectangle.
class OxControl : public OxRenderedControl {
public:
    class OxXmlLoader;
    class WindowPlace;

    // Results of GetDrawState and GetAdaptFlags, and edges of a window
    enum DrawState : uint8_t { StateEnabled = 1, StateFocused = 2, StateHot = 4, StatePressed = 8 };
    enum Adapt : uint8_t { AdaptX = 1, AdaptY = 2, AdaptBoth = 3 };
    enum Border : uint8_t { BorderLeft = 1, BorderRight = 2, BorderTop = 4, BorderBottom = 8 };
    enum CaptionBit : uint8_t { CaptionClose = 1, CaptionMaximize = 2, CaptionMinimize = 4, CaptionHelp = 8 };
    enum Axis { GivenWidth = 0, GivenHeight = 1 }; // of plastic sizes: what is given

    // Keeps a window from laying itself out while much of it changes; UpdateLayout afterwards.
    class LayoutPause {
    public:
        explicit LayoutPause(OxControl& control)
            : window(*control.topWindow), realized(window.Is(OxControlFlag::Realized))
        {
            window.Set(OxControlFlag::Realized, false);
        }
        LayoutPause(const LayoutPause&) = delete;
        ~LayoutPause() { window.Set(OxControlFlag::Realized, realized); }

    private:
        OxControl& window;
        bool realized;
    };

    explicit OxControl(OxControl* parent, const OxString& id = OxString()); // an empty id becomes a number
    OxControl(const OxControl&) = delete;
    ~OxControl() override;

    bool Is(OxControlFlag flag) const { return flags.Has(flag); }
    void Set(OxControlFlag flag, bool on = true) { flags.Set(flag, on); } // without any consequence

    // Identity and look
    const OxString& GetID() const { return id; }
    OxString GetIDPath(int length = -1) const; // of all parents, each id cut to the length
    const OxString& GetCaption() const { return caption; }
    void SetCaption(const OxString& text, OxCaptionType type);
    void SetCaptionType(OxCaptionType type);
    void SetCaptionButtons(int bits); // of CaptionBit
    void SetCaptionContent(const OxContentDataRef& content);
    void AddCaptionButton(OxCaptionButton* button); // takes it
    void InsertCaptionButton(int index, OxCaptionButton* button);
    void ClearCaptionButtons();
    void UpdateHelpButton();
    void SetHelp(const OxString& text);
    void SetFont(OxStdFont newFont);
    void SetControlType(OxControlType type);
    void SetButtonLook(bool on);
    void MakeDefaultButton();

    OxStyle& GetStyle() const; // of its window
    void SetStyle(OxStyle* newStyle);
    void InheritStyle(const OxControl* other);
    OxFont& GetStyleFont(int drawState) const;
    int ScaleX(int length) const;
    int ScaleY(int length) const;

    // Tree
    OxControl* GetTopWindow() const { return topWindow; }
    const OxControlList& GetChildren() const { return children; }
    bool DeleteChildren(int from = 0); // true when one of them had the focus
    void ClearLayouts();
    void SetClientControl(OxControl* control);
    OxControl* AddLabeledControl(const OxContentDataRef& label, OxControl* control); // returns the label

    // Size and place
    void SetSize(int width, int height);
    void SetDefaultSize(); // that of the style
    void SetCollapsed(bool on);
    void SetVisible(bool on);
    void SetEnabled(bool on);
    static void SetControlsEnabled(const OxControlList& controls, bool on);
    static void ActualiseControls(const OxControlList& controls);
    bool IsShown(); // so are its parents
    bool HasArea();
    bool IsEnabled() const;
    OxRectangle GetArea(); // the whole control, from its own corner
    OxRectangle GetRectInParent();
    OxRectangle GetClientRect(); // for the contents
    bool HitTest(int x, int y);  // in the window, as all below
    OxControl* ChildAt(int x, int y);
    OxControl* FindControlAt(int x, int y);

    // Layout
    void UpdateLayout(); // after whatever may change sizes
    void ArrangeAll();
    void PlaceInCell(const OxRectangle& cell);
    void DetectMinimalSize();
    void ResetMinimalSize();
    int ComputePlasticOuterSize(Axis given, int length);

    // Painting
    void Invalidate();
    void InvalidateRect(const OxRectangle& rectangle);
    void RepaintNow();
    void UpdateWindow();
    void PrepareUpdate(const OxRectangle* area); // what has to be painted now
    void PaintTree();
    void ReleaseStyleData();

    // Focus, mouse and keys
    void SetFocus();
    bool HasFocus() const;
    bool ContainsFocus() const;
    bool CanFocus();
    void FocusNext();
    void FocusPrevious();
    void CaptureMouse();
    void ReleaseMouse();
    bool HoldsCapture() const;
    void UpdateMouseCursor();
    Point ToControl(const OxSystemEvent& event) const // where in the control
    {
        return Point{event.x, event.y} - windowPosition;
    }
    Point GetMousePosition() const; // in the window
    Point GetMousePositionInControl() const;
    Point GetMouseScreenPosition() const;
    Point GetPopupPosition() const;      // on the screen, for menus that the user opens here
    Point GetScreenOrigin() const;       // of the control
    bool SetMousePosition(int x, int y); // in the control; false when the mouse didn't move
    // During drags that no edge of the screen ends: puts the mouse back, else the anchor follows it.
    void HoldMouse(Point mouse, Point& anchor);
    uint8_t GetKeyState() const; // of OxSystemEvent::Modifier, at the moment
    void SetTimer(int milliseconds);
    void KillTimer();

    // Events. True when it was used.
    bool DispatchEvent(const OxSystemEvent& event);
    bool RedirectMouseEvent(OxControl& target, OxSystemEvent event);
    void DropFiles(const OxStringList& files);
    bool FireKeyboardShortcut(OxControl& source, bool preview, const OxSystemEvent& event);

    // Windows
    void CreateWindow(OxControl* newOwner, const OxString& title, bool showInTaskbar = false,
                      Point newPosition = Point(), Point newSize = Point());
    void RealizeWindow();
    void Show();
    void Hide();
    void CloseWindow();
    void CloseWindowTree();
    void EndModal(int result); // an OxModalValue
    void SetOwner(OxControl* window);
    void ActivateWindow();
    OxControl* FindModalWindow() const; // above this one
    OxControl* GetActiveModal() const;
    bool HasNoActiveModal() const { return !GetActiveModal(); }
    void PlaceOnScreen(Point point);
    OxRectangle GetWorkArea() const;
    bool IsWindowVisible() const;
    void EmbedInHostWindow(uintptr_t hostWindow); // 0: back on the screen
    void ProcessPendingMessages();

    // What controls replace. The base of each does what most need.
    virtual void LoadFromXml(OxXMLItem& element);
    virtual void GetContentSize(int& width, int& height);   // height holds what there is
    virtual void GetPreferredSize(int& width, int& height); // for the size at first, see Adapted
    virtual void ComputeMinimalSize();                      // then, from the sizes that its children have
    virtual uint8_t GetAdaptFlags();                        // of Adapt
    virtual int ComputePlasticSize(Axis given, int length);
    virtual void AddStateExtent(OxRectangle& /*control*/, OxRectangle& /*client*/) {}
    virtual void ArrangeChildren();
    virtual void OnSizeChanged(Point /*newSize*/) {}
    virtual uint8_t GetDrawState();
    void PaintFrame(OxDrawer& drawer) override;
    void Paint(OxDrawer& /*drawer*/) override {}
    virtual void Actualise() { Invalidate(); } // shows what its data are now
    virtual void BuildHelp(OxXMLItem& item);
    virtual bool IsItemList() const { return false; }
    virtual void ShowContextHelp(OxControl* control, bool tellsWhenMissing);
    virtual void PostNotify();
    virtual void Notify();
    virtual bool PreviewEvent(OxControl* child, const OxSystemEvent& event);
    virtual bool OnWindowMouseDown(const OxSystemEvent& event); // for what nothing else handled in the window
    virtual bool ProcessEvent(const OxSystemEvent& event);
    virtual bool IsClickable(Point point) const // in the control; whether clicks there are told
    {
        return contentRect.Contains(point.x, point.y);
    }
    virtual bool QueryClose();
    virtual void OnCollapseChanged() {}
    virtual void OnCaptureLost();
    virtual void OnMouseEnter();
    virtual void OnMouseLeave();
    virtual OxStdCursor GetCursor(int x, int y, OxCursor*& own); // in the control
    virtual void NotifyClose();
    virtual int RunModal(OxControl* newOwner); // waits; returns an OxModalValue
    int RunModal() { return RunModal(owner); }
    virtual void ShowModalAsync(OxControl* newOwner);
    virtual void Resize(int width, int height); // the system changed the window
    virtual bool OnDropFiles(const OxStringList& files);
    virtual void OnTimer() { RepaintNow(); }
    virtual bool SaveState(OxXMLItem& element); // true when it wrote something
    virtual void LoadState(OxXMLItem& element);

    // Where painting asks
    OxControl* GetParent() override { return parent; }
    Point GetParentPosition() override;
    Point GetWindowPosition() override { return windowPosition; }
    Point GetCurrentSize() override;
    bool IsCollapsed() override { return Is(OxControlFlag::Collapsed); }
    bool IsWindow() override { return controlType == OxControlType::Window; }
    bool HasPicture() override { return controlType != OxControlType::Empty; }
    OxDrawerToOxBitmap* CreateDrawer() override;
    OxDrawer& GetWindowDrawer() override;
    bool HasTextShadow() const { return Is(OxControlFlag::TextShadow); }
    int GetFontId() const { return font; }

    // Events. Clicks, presses and notifications are posted: handlers run when the input is dealt with.
    OxEvent<OxOnClickParams> OnClick, OnRightClick, OnMiddleClick;
    OxEvent<OxOnClickParams> OnPress; // of controls with the flag Link
    OxEvent<OxOnClickParams> OnDoubleClick, OnRightDoubleClick, OnMiddleDoubleClick;
    OxOnNotify OnNotify; // something was changed by the user
    OxOnNotify OnClose;  // of a window; called at once
    OxOnKeyboardShortcut OnKeyboardShortcut;
    OxCallback<OxOnNotifyParams> paintCallbacks; // called once it and its children are painted

    // Place and size, for layouts and styles. What is computed is said so.
    Point position;
    Point size;
    Point minimalSize;
    Point minimalClientSize;     // unscaled
    Point collapsedSize;         // computed; 0 keeps the size
    Point contentOffset;         // scrolls the control within its parent
    Point layoutRatio{100, 100}; // share of free room; 0 keeps the size
    Point layoutBorder;
    int layoutSpace = 0;                         // room after the control; in grids see OxLayoutGrid
    uint8_t layoutPlacement = OxAlignment::Left; // in its cell
    float aspectFactor = 1;
    OxRectangle contentRect{0, 0, -1, -1};  // computed: own contents
    OxRectangle clientRect{0, 0, -1, -1};   // computed: what the layouts left
    OxRectangle childrenRect{0, 0, -1, -1}; // computed: all that layouts may use
    OxRectangle visibleRect{0, 0, -1, -1};  // computed: seen through its parents

    // Look
    OxControlType controlType = OxControlType::Control;
    OxCaptionType captionType = OxCaptionType::None;
    OxStdFont font = OxStdFont::Normal;
    uint8_t captionButtons = CaptionClose | CaptionMaximize | CaptionMinimize | CaptionHelp;
    OxContentDataRef captionContent; // in place of the caption's text
    OxList<OxCaptionButton*> captionButtonList;
    OxString help;

    // Relations; none is owned but the layouts
    OxList<OxLayout*> layouts; // in the order in which they place
    OxLayout* owningLayout = nullptr;
    OxControl* clientControl = nullptr; // fills what the layouts leave
    OxControl* linkedControl = nullptr; // is enabled and seen together with this one
    OxControl* collapseNext = nullptr;  // ring, or chain, of siblings that collapse together with this one

    // Of windows
    OxControl* owner = nullptr;
    int modalResult = OxModalValue::None;
    OxOwnedPointer<WindowPlace> windowPlace; // null in a control that has a parent

    OxTagTable attachments; // of the window system, the style and whoever made the control

protected:
    void ComputeRects();
    void PlaceChildren();
    void UpdateWindowPosition();
    void BuildTraversalOrder();

    OxControl* parent;
    OxControl* topWindow;
    OxControlList ownedWindows;        // windows that lie above this one
    OxControlList windowEventControls; // asked about what nothing else handled in the window

private:
    void LeaveTree();
    void NotifyHidden();
    OxString GetStateFileName() const;
    void SaveStateFile();
    void LoadStateFile();
    void ApplyStyleDefaultSizes();
    void AdaptSizes();
    enum SizeBasis { LeastSizes, PresentSizes }; // of its children
    Point ComputeOuterSize(SizeBasis basis);
    Point AddContents(OxLayoutSizes& sizes, SizeBasis basis);
    Point GetSizeAsClient(Point least, SizeBasis basis);
    Point ComputeAdaptedSize();
    OxControl* FindFocusable(OxControl* OxControl::* step);
    OxControl* LinkTraversalOrder(OxControl* previous);
    bool HandleEvent(const OxSystemEvent& event);
    void BeforeEvent(const OxSystemEvent& event);
    void AfterEvent(const OxSystemEvent& event);
    void SetCaptureChild(OxControl* child);
    void ReleaseCaptureChain();
    void SetHoveredChild(OxControl* child);
    void UpdateHover(int x, int y, OxControl* child);
    void ApplyCursor(int x, int y);
    void DispatchOwn(OxSystemEvent::Type type);
    void PrepareModal(OxControl* newOwner, bool async);

    OxControlFlags flags;
    OxString id;
    OxString caption;
    OxStyle* style = nullptr; // of a window; null for that of the window manager
    OxControlList children;
    Point windowPosition;                // computed
    OxRectangle paintRect{0, 0, -1, -1}; // in the present pass

    OxControl* focusedControl = nullptr; // of a window
    OxControl* focusChild = nullptr;     // on the way to the focused control
    OxControl* hoveredChild = nullptr;
    OxControl* captureChild = nullptr; // on the way to the control that holds the mouse
    OxControl* traversalNext = nullptr;
    OxControl* traversalPrevious = nullptr;
};
