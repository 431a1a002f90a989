#pragma once

#include <bitset>

// What a control does and what state it is in. Comments name those that aren't plain from their word;
// "initially on" stands in OxControlFlags.
enum class OxControlFlag {
    // Shape and place
    Collapsed,   // shows its caption only; through SetCollapsed
    Collapsable, // its caption has a button for that
    LaidOut,     // placed by a layout of its parent
    Overlay,     // its position counts from the parent's corner, whatever the parent's frame
    Visible,     // through SetVisible
    Enabled,     // through SetEnabled
    ChildrenEnabled,
    FixedPosition, // laid out, but not scrolled by contentOffset
    Independent,   // keeps working while its parent's children are disabled
    Keep,          // survives DeleteChildren from an index

    // Sizes
    Plastic,          // one side follows from the other, as with wrapped text
    PlasticAdapt,     // a plastic size near the shape of the screen
    DetectMinimal,    // the minimal size follows from the contents
    MinimalDetected,  // on a window: it is known
    FreeChildren,     // children outside of layouts count for it
    DetectLayouts,    // those in layouts do
    FixedMinimalSize, // it stays as it was set
    RatioFromMinimal, // layoutRatio becomes the minimal size
    ShrinkToMinimal,  // has exactly that size
    StyleDefaultSize, // starts at the size that the style gives; off: keeps its own in any case
    FreeWindowSize,   // a window keeps its size also where it can't stretch
    Adapted,          // off: the window opens as large as its controls are or would like to be
    AdaptSize,        // takes part in that

    // Look
    Passive,        // decoration: takes the parent's cursor and never repaints for the mouse
    HotTrack,       // repaints when the mouse enters, presses and leaves
    ShowPressed,    // looks pressed while the left button is down
    StyleLook,      // has the borders of a window
    InvertedGround, // stands on an inverted background; set by the style
    InvertedLook,   // drawn inverted itself, as a selected tab
    TextShadow,
    ValueBox, // of a tracker: has its value in a box, where the style knows one
    Link,     // has the cursor of a link and tells of presses

    // Input
    AcceptsInput, // else the mouse goes through it to the parent, and the keys never come
    TabStop,
    NoCapture, // a press doesn't capture the mouse
    AcceptsDrops,
    InactiveClick, // a press counts also while the window isn't active
    OwnClicks,     // posts OnClick itself

    // Mouse state
    LeftDown,
    MiddleDown,
    RightDown,
    Hovered,
    TimerRunning,

    // Windows
    NativeWindow,  // a window of the system belongs to it
    Realized,      // laid out and painting
    ShownAsWindow, // shown and not yet hidden
    Arranged,      // its children have their places
    StylePrepared, // the style keeps something for it
    Active,        // has the keyboard
    Modal,
    AsyncModal,
    Popup,      // a menu: above all, without a frame of the window manager; set before its window is made
    Frozen,     // invalidates nothing; what the system wants painted is painted whole
    Embedded,   // lives in a window of the host
    EditorRoot, // the plug-in's editor
    ResizableX,
    ResizableY,
    ChildOfOwner, // lives in the window of its owner, at its position there; set before the owner
    Draggable,
    DragAreaOnly, // by its caption; else by any press that nothing uses
    Moving,
    Tracking, // is being moved or resized
    CloseOnEscape,
    AskBeforeClosing, // it is that of a whole application
    CancelOnDeactivate,
    MoveToCenter, // once, when it is first shown

    // Kept state
    EnableSaveState,
    AutoSaveState,
    SaveOnlyOnOK,
    SaveWindowPosition,
    SaveWindowSize,
    SaveChildState,
    StateLoaded,
    RectRestored,

    // Help
    HelpKey, // of a window: F1 opens it
    UseParentHelp,
    HelpOverview, // named in the overview of its window
    HelpGroup,    // its contents are one chapter
    InHelp,       // stands in the overview and the manual; others explain themselves to F1 only

    Count
};

class OxControlFlags {
public:
    OxControlFlags()
    {
        using enum OxControlFlag;
        SetAll(Visible, Enabled, ChildrenEnabled, DetectMinimal, FreeChildren, DetectLayouts,
               StyleDefaultSize, AdaptSize, Adapted, ShowPressed, TextShadow, AcceptsInput, TabStop,
               ResizableX, ResizableY, Draggable, DragAreaOnly, CloseOnEscape, MoveToCenter, EnableSaveState,
               AutoSaveState, SaveWindowPosition, SaveWindowSize, SaveChildState, HelpKey, HelpOverview,
               InHelp);
    }

    bool Has(OxControlFlag flag) const { return bits[(int)flag]; }
    void Set(OxControlFlag flag, bool on = true) { bits[(int)flag] = on; }

private:
    template <class... Flags>
    void SetAll(Flags... initial)
    {
        (Set(initial), ...);
    }

    std::bitset<(int)OxControlFlag::Count> bits;
};
