/*
 * Defines the enumerations that are converted to and from text. Each struct derives from
 * OxEnumeration, which finds the list of identifiers in it and builds the look-up index from that
 * list at compile time. An identifier belongs to a value by its position alone, so the two lists
 * must be changed together and in the same order. Parsing ignores letter case but compares the
 * whole text, spaces included. Value 0 doubles as the default and as the result of Parse for empty
 * text, and for unknown text too unless the struct sets InvalidError.
 */
#pragma once

#include "values/EnumIdentifierTable.h"

// Every enumeration that documents, styles or users know by name. Values are saved by identifier, never by
// number, so identifiers never change.

// Modulation

struct OxRangeMode : OxEnumeration<OxRangeMode> {
    using OxEnumeration::OxEnumeration;
    // UpAndDown comes first, so it is also what a default variable holds and what Parse returns
    // for a text it doesn't know.
    enum Value { UpAndDown, FullRange, UpOnly, DownOnly, Interval };
    static constexpr const char* Identifiers[] = {"Up and down", "Full range", "Up only", "Down only",
                                                  "Interval"};
};

struct OxLFOFollowerMode : OxEnumeration<OxLFOFollowerMode> {
    using OxEnumeration::OxEnumeration;
    enum Value { Linear, Squared, Logarithmic, Direct };
    // To tell an unknown text from a real "Linear", use TryParse: it returns false and leaves the
    // variable as it was, while Parse gives 0 for both.
    static constexpr const char* Identifiers[] = {"Linear", "Squared", "Logarithmic", "Direct"};
};

struct OxLFOEnvelopeMode : OxEnumeration<OxLFOEnvelopeMode> {
    using OxEnumeration::OxEnumeration;
    // The identifiers match these names exactly, but that is no rule: the look-up sees the strings
    // only, so renaming a value here leaves saved texts readable.
    enum Value { MIDI, Audio };
    static constexpr const char* Identifiers[] = {"MIDI", "Audio"};
};

struct OxLFOMode : OxEnumeration<OxLFOMode> {
    using OxEnumeration::OxEnumeration;
    enum Value { Normal, Envelope, MIDIEnvelope, Random, Pitch };
    // The space in "MIDI Envelope" counts, its capitals don't: "midi envelope" is found and
    // "MIDIEnvelope" is not.
    static constexpr const char* Identifiers[] = {"Normal", "Envelope", "MIDI Envelope", "Random", "Pitch"};
};

struct OxMultiParameterMode : OxEnumeration<OxMultiParameterMode> {
    using OxEnumeration::OxEnumeration;
    // Banks is 3, the last value with an identifier. A larger number is clamped when it is turned
    // into text and would also come out as "Banks".
    enum Value { Normal, Switch, Trigger, Banks };
    static constexpr const char* Identifiers[] = {"Normal", "Switch", "Trigger", "Banks"};
};

struct OxMultiParameterValueMode : OxEnumeration<OxMultiParameterValueMode> {
    using OxEnumeration::OxEnumeration;
    enum Value { Percents, ByFirstParameter };
    // The second identifier is a phrase for the user as well as the saved text, so a change of
    // wording would make older texts parse as Percents.
    static constexpr const char* Identifiers[] = {"Percents", "By first parameter"};
};

struct OxNoteControllerMode : OxEnumeration<OxNoteControllerMode> {
    using OxEnumeration::OxEnumeration;
    enum Value { Linear, Logarithmic, OnOff, OnOffAllOctaves, Switch, SwitchAllOctaves };
    // Two pairs differ only in the "(all octaves)" at the end. A hash over a short prefix can put
    // both on one chain, and the comparison of the full text then tells them apart.
    static constexpr const char* Identifiers[] = {
        "Linear", "Logarithmic", "On/Off", "On/Off (all octaves)", "Switch", "Switch (all octaves)"};
};

// Plug-in

// Values 3 to 5 are shown as "Mid", "Side" and "Mid + Side"; documents keep these identifiers.
struct OxChannelMode : OxEnumeration<OxChannelMode> {
    using OxEnumeration::OxEnumeration;
    // Count is 8, the number of modes, and has no identifier; as text it would be clamped to
    // "Surround". A new mode goes before it, with its identifier at the end of the list.
    enum Value { LeftRight, Left, Right, Mid, Side, MidSide, LeftRightNegative, Surround, Count };
    // Since the saved texts differ from the names, "Mono" parses to Mid and "Stereo" to Side,
    // while the text "Mid" is unknown and gives LeftRight.
    static constexpr const char* Identifiers[] = {
        "Left + Right", "Left", "Right", "Mono", "Stereo", "Mono + Stereo", "Left + Right (neg)", "Surround"};
};

struct OxEditorMode : OxEnumeration<OxEditorMode> {
    using OxEnumeration::OxEnumeration;
    // Sliders is the fallback for an unknown text, so a mode added later belongs behind Buttons if
    // that is to stay so.
    enum Value { Sliders, Knobs, Buttons };
    static constexpr const char* Identifiers[] = {"Sliders", "Knobs", "Buttons"};
};

// Signals

struct OxFilterType : OxEnumeration<OxFilterType> {
    using OxEnumeration::OxEnumeration;
    enum Value {
        Peak,
        LowShelf,
        HighShelf,
        LowPass,
        HighPass,
        LowPass6,
        HighPass6,
        BandPass,
        Notch,
        AllPass,
        AllPass1
    };
    // The last two values share one identifier, so the text can't tell them apart. Identifiers
    // within the parsed range have to differ, even when letter case is ignored.
    static constexpr const char* Identifiers[] = {"Peak",     "LowShelf", "HighShelf", "LowPass",
                                                  "HighPass", "LowPass6", "HighPass6", "BandPass",
                                                  "Notch",    "AllPass",  "AllPass"};
    // Covers Peak to Notch, values 0 to 8. AllPass and AllPass1 still give their identifier, but
    // TryParse refuses the text "AllPass" and Parse returns Peak for it.
    static constexpr int ParsedCount = 9;
};

struct OxLowPassType : OxEnumeration<OxLowPassType> {
    using OxEnumeration::OxEnumeration;
    // Apart from LP6, the number in the name is 12 times the value: LP48 is 4 and LP120 is 10. A
    // value inserted between them would break this pattern.
    enum Value { LP6, LP12, LP24, LP36, LP48, LP60, LP72, LP84, LP96, LP108, LP120 };
    static constexpr const char* Identifiers[] = {"LP 6",  "LP 12", "LP 24", "LP 36",  "LP 48", "LP 60",
                                                  "LP 72", "LP 84", "LP 96", "LP 108", "LP 120"};
};

struct OxHighPassType : OxEnumeration<OxHighPassType> {
    using OxEnumeration::OxEnumeration;
    // Runs parallel to OxLowPassType, so equal values carry equal numbers in both: 2 is LP24 there
    // and HP24 here.
    enum Value { HP6, HP12, HP24, HP36, HP48, HP60, HP72, HP84, HP96, HP108, HP120 };
    static constexpr const char* Identifiers[] = {"HP 6",  "HP 12", "HP 24", "HP 36",  "HP 48", "HP 60",
                                                  "HP 72", "HP 84", "HP 96", "HP 108", "HP 120"};
};

struct OxAttackReleaseMode : OxEnumeration<OxAttackReleaseMode> {
    using OxEnumeration::OxEnumeration;
    // The named speeds are the values below Custom, so a comparison with Custom separates them
    // from the two custom modes.
    enum Value { Slowest, Slow, Medium, Fast, Fastest, Extreme, Custom, CustomLogarithmic };
    static constexpr const char* Identifiers[] = {"Slowest", "Slow",    "Medium", "Fast",
                                                  "Fastest", "Extreme", "Custom", "Custom (logarithmic)"};
};

struct OxReleaseTimeMode : OxEnumeration<OxReleaseTimeMode> {
    using OxEnumeration::OxEnumeration;
    enum Value { Manual, Automatic, AutomaticFast, Linear1, Linear2, Opto };
    // "Automatic" is also the beginning of "Automatic fast"; the look-up compares entire texts, so
    // the shorter one doesn't match the longer.
    static constexpr const char* Identifiers[] = {"Manual",   "Automatic", "Automatic fast",
                                                  "Linear 1", "Linear 2",  "Opto"};
};

struct OxSignalGeneratorMode : OxEnumeration<OxSignalGeneratorMode> {
    using OxEnumeration::OxEnumeration;
    // Harmonics makes the generator build its table from a spectrum, without the layers,
    // operations and smoothing. The rebuild tests for this value alone, so a further mode would
    // take the Normal path until it gets a branch there.
    enum Value { Normal, Harmonics };
    static constexpr const char* Identifiers[] = {"Normal", "Harmonics"};
};

struct OxEnvelopePointType : OxEnumeration<OxEnvelopePointType> {
    using OxEnumeration::OxEnumeration;
    // The numbers follow from the order alone. Inserting a type shifts those behind it, which
    // texts survive but numbers kept elsewhere do not.
    enum Value {
        Mode1,
        Mode2,
        Mode3,
        Free1,
        Double1,
        Smooth1,
        Smooth2,
        Stairs,
        Pulses,
        Saw,
        Triangles,
        Sines
    };
    // The numbered identifiers have a space that the names lack: "Smooth 2" gives Smooth2, while
    // "Smooth2" is unknown and falls back to Mode1.
    static constexpr const char* Identifiers[] = {"Mode 1",   "Mode 2",   "Mode 3",    "Free 1",
                                                  "Double 1", "Smooth 1", "Smooth 2",  "Stairs",
                                                  "Pulses",   "Saw",      "Triangles", "Sines"};
};

struct OxEnvelopeSmoothingType : OxEnumeration<OxEnvelopeSmoothingType> {
    using OxEnumeration::OxEnumeration;
    // These share names and identifiers with the first two of OxEnvelopePointType but are a
    // separate type: an enumerator of one doesn't convert to the other without an explicit cast.
    enum Value { Mode1, Mode2 };
    static constexpr const char* Identifiers[] = {"Mode 1", "Mode 2"};
};

struct OxSignalShape : OxEnumeration<OxSignalShape> {
    using OxEnumeration::OxEnumeration;
    enum Value {
        Exponential,
        Triangle,
        SinePower8,
        SinePower4,
        SineSquare,
        Sine,
        Harmonics,
        MoreHarmonics,
        Disharmonics,
        SineSquareRoot,
        Sine4Root,
        Rectangle,
        Saw,
        FullSaw,
        Noise,
        Mess
    };
    // The spelling "Exponencial" is what texts contain and must stay. TryParse doesn't know
    // "Exponential"; Parse still returns the right value for it, but only because unknown texts
    // give 0.
    static constexpr const char* Identifiers[] = {"Exponencial",  "Triangle",
                                                  "Sine power 8", "Sine power 4",
                                                  "Sine square",  "Sine",
                                                  "Harmonics",    "More harmonics",
                                                  "Disharmonics", "Sine square root",
                                                  "Sine 4-root",  "Rectangle",
                                                  "Saw",          "Full saw",
                                                  "Noise",        "Mess"};
};

// Windows

struct OxControlType : OxEnumeration<OxControlType> {
    using OxEnumeration::OxEnumeration;
    enum Value {
        Empty,
        NoBackground,
        Window,
        Panel,
        Control,
        Static,
        Button,
        CaptionButton,
        CheckBox,
        Tracker,
        Rotator,
        Knob,
        HScrollBar,
        VScrollBar,
        Edit,
        Switcher,
        ProgressBar,
        ListBox,
        TreeControl,
        TabSet,
        Menu,
        MenuBar
    };
    // Written in lower case without spaces. As the look-up ignores case, "ListBox" is found as
    // well, but "list box" is not.
    static constexpr const char* Identifiers[] = {
        "empty",       "nobackground",  "window",   "panel",    "control",     "static",
        "button",      "captionbutton", "checkbox", "tracker",  "rotator",     "knob",
        "hscrollbar",  "vscrollbar",    "edit",     "switcher", "progressbar", "listbox",
        "treecontrol", "tabset",        "menu",     "menubar"};
};

struct OxCaptionType : OxEnumeration<OxCaptionType> {
    using OxEnumeration::OxEnumeration;
    // None is 0, so a missing or misspelt caption type parses as no caption, not as Normal.
    enum Value { None, Small, Normal, Large };
    static constexpr const char* Identifiers[] = {"none", "small", "normal", "large"};
};

struct OxModalValue : OxEnumeration<OxModalValue> {
    using OxEnumeration::OxEnumeration;
    // None is 0, which lets a default value stand apart from the four answers. Through the
    // conversion to int it is also the only one that tests as false.
    enum Value { None, OK, Cancel, Yes, No };
    static constexpr const char* Identifiers[] = {"none", "ok", "cancel", "yes", "no"};
};

struct OxCheckBoxState : OxEnumeration<OxCheckBoxState> {
    using OxEnumeration::OxEnumeration;
    // Off and On equal false and true. Grayed is 2 and so counts as true in a plain condition;
    // code that must tell it from On has to compare.
    enum Value { Off, On, Grayed };
    static constexpr const char* Identifiers[] = {"off", "on", "grayed"};
};

struct OxHorizontalObjectLayout : OxEnumeration<OxHorizontalObjectLayout> {
    using OxEnumeration::OxEnumeration;
    // These are consecutive numbers, not the bits of OxAlignment: Center is 1 here and 0 there, so
    // values must not be passed from one to the other as integers.
    enum Value { Left, Center, Right };
    static constexpr const char* Identifiers[] = {"Left", "Center", "Right"};
};

struct OxVerticalObjectLayout : OxEnumeration<OxVerticalObjectLayout> {
    using OxEnumeration::OxEnumeration;
    // Numbered like the horizontal layout, with 1 for the centre, and likewise not interchangeable
    // with the bits 4 and 8 of OxAlignment.
    enum Value { Top, Center, Bottom };
    static constexpr const char* Identifiers[] = {"Top", "Center", "Bottom"};
};

struct OxStdCursor : OxEnumeration<OxStdCursor> {
    using OxEnumeration::OxEnumeration;
    enum Value {
        Arrow,
        Wait,
        Cross,
        IBeam,
        Link,
        No,
        Pen,
        Eraser,
        Selection,
        Move,
        Size,
        ArrowUD,
        ArrowLR,
        Hollow
    };
    // The directions are part of the word, as in "arrowud" and "arrowlr". An unknown name parses
    // as the plain arrow.
    static constexpr const char* Identifiers[] = {"arrow", "wait",    "cross",   "ibeam",     "link",
                                                  "no",    "pen",     "eraser",  "selection", "move",
                                                  "size",  "arrowud", "arrowlr", "hollow"};
};

struct OxStdFont : OxEnumeration<OxStdFont> {
    using OxEnumeration::OxEnumeration;
    // Own is -1, outside the identifiers. It can't be saved by name, since -1 is clamped to
    // "normal", and no text yields it: the -1 that Find returns for an absent text is taken as a
    // failure by TryParse.
    enum Value { Own = -1, Normal, Bold, Italic, Small, Large1, Large2, Large3, Large4 };
    static constexpr const char* Identifiers[] = {"normal", "bold",   "italic", "small",
                                                  "large1", "large2", "large3", "large4"};
};

struct OxStdBitmap : OxEnumeration<OxStdBitmap> {
    using OxEnumeration::OxEnumeration;
    enum Value { Yes, No, Notice, Question, Exclamation };
    // Parse returns Yes for an unknown name, so a caller that needs to notice a wrong one has to
    // use TryParse.
    static constexpr const char* Identifiers[] = {"yes", "no", "notice", "question", "exclamation"};
};

struct OxStdColor : OxEnumeration<OxStdColor> {
    using OxEnumeration::OxEnumeration;
    enum Value { Text, Shape, Highlight, Light, Dark, Red, Green, Blue, Instance };
    static constexpr const char* Identifiers[] = {"text", "shape", "highlight", "light",   "dark",
                                                  "red",  "green", "blue",      "instance"};
    // Leaves out Instance, value 8: it can be shown as "instance", but parsing that text fails and
    // Parse gives Text instead.
    static constexpr int ParsedCount = 8;
};

struct OxStdIcon : OxEnumeration<OxStdIcon> {
    using OxEnumeration::OxEnumeration;
    // Several names extend others, such as Delete and DeleteFile or Save and SaveAs. They are
    // independent values, and whole-text comparison keeps their identifiers apart.
    enum Value {
        Left,
        Right,
        Up,
        Down,
        Add,
        Delete,
        MoveUp,
        MoveDown,
        Duplicate,
        Report,
        List,
        Eye,
        Plus,
        Minus,
        Mul,
        Div,
        Close,
        Maximize,
        Unmaximize,
        Minimize,
        Help,
        Collapse,
        Load,
        Save,
        SaveAs,
        DeleteFile,
        Directory,
        DirectoryUp,
        Cancel,
        OK,
        Default,
        Enable,
        Pencil,
        Selector,
        Eraser,
        Arrow,
        ClipboardCopy,
        ClipboardPaste,
        Process,
        Play,
        Pause,
        ZoomIn,
        ZoomOut,
        ZoomDefault,
        Bullet1,
        Bullet2,
        Bullet3,
        CheckBoxOff,
        CheckBoxOn,
        CheckBoxGrayed,
        WWW,
        Mail,
        Phone
    };
    // With 53 entries in rows of six, an omission is easy to overlook and would shift the
    // identifiers of all later icons. Insert at the same place in both lists.
    static constexpr const char* Identifiers[] = {
        "left",          "right",          "up",        "down",        "add",     "delete",
        "moveup",        "movedown",       "duplicate", "report",      "list",    "eye",
        "plus",          "minus",          "mul",       "div",         "close",   "maximize",
        "unmaximize",    "minimize",       "help",      "collapse",    "load",    "save",
        "saveas",        "deletefile",     "directory", "directoryup", "cancel",  "ok",
        "default",       "enable",         "pencil",    "selector",    "eraser",  "arrow",
        "clipboardcopy", "clipboardpaste", "process",   "play",        "pause",   "zoomin",
        "zoomout",       "zoomdefault",    "bullet1",   "bullet2",     "bullet3", "checkboxoff",
        "checkboxon",    "checkboxgrayed", "www",       "mail",        "phone"};
};

// Horizontal plus vertical bits; with neither of an axis's bits set it is centred. Two codes are unused.
struct OxAlignment : OxEnumeration<OxAlignment> {
    using OxEnumeration::OxEnumeration;
    // Combining two values gives a plain int, which must be converted back explicitly:
    // OxAlignment(OxAlignment::Left | OxAlignment::Top) is 5.
    enum Value { Center = 0, Left = 1, Right = 2, Top = 4, Bottom = 8 };
    // The position is the sum of the bits, so 1 + 4 finds "left,top" at 5. "yyy" and "xxx" fill 3
    // and 7, where left and right are both set; without them the later identifiers would move to
    // wrong codes.
    static constexpr const char* Identifiers[] = {"center,center", "left,center", "right,center", "yyy",
                                                  "center,top",    "left,top",    "right,top",    "xxx",
                                                  "center,bottom", "left,bottom", "right,bottom"};
    // Makes Parse throw for an unknown text, which takes the place of {0}. An empty text is still
    // accepted and gives Center.
    static constexpr const char* InvalidError = "Invalid OxAlignment identifier to parse ({0}).";
};

struct OxBitmapFill : OxEnumeration<OxBitmapFill> {
    using OxEnumeration::OxEnumeration;
    enum Value { Stretch, HPattern, VPattern, Pattern, None };
    static constexpr const char* Identifiers[] = {"Stretch", "HPattern", "VPattern", "Pattern", "None"};
    // Keeps None from being parsed. Together with InvalidError this means that Parse throws for
    // the text "None", while an empty text gives Stretch.
    static constexpr int ParsedCount = 4;
    static constexpr const char* InvalidError = "Invalid OxBitmapFill identifier to parse ({0}).";
};

struct OxColorOp : OxEnumeration<OxColorOp> {
    using OxEnumeration::OxEnumeration;
    enum Value {
        None,
        Alphablend,
        Modulate,
        Copy,
        Overlay,
        Color,
        Invert,
        Add,
        Subtract,
        Lighten,
        Darken,
        Difference,
        IncContrast,
        DecContrast,
        LightenByContrast,
        DarkenByContrast,
        AddAndOverflow
    };
    // One entry for each of the 17 values, in their order. The longer names contain shorter ones,
    // as "Add" in "AddAndOverflow", which does no harm as partial matches don't count.
    static constexpr const char* Identifiers[] = {"None",
                                                  "Alphablend",
                                                  "Modulate",
                                                  "Copy",
                                                  "Overlay",
                                                  "Color",
                                                  "Invert",
                                                  "Add",
                                                  "Subtract",
                                                  "Lighten",
                                                  "Darken",
                                                  "Difference",
                                                  "IncContrast",
                                                  "DecContrast",
                                                  "LightenByContrast",
                                                  "DarkenByContrast",
                                                  "AddAndOverflow"};
    // An unknown operation is refused, but an empty text passes and becomes None.
    static constexpr const char* InvalidError = "Invalid OxColorOp identifier to parse ({0}).";
};

struct OxCornerTarget : OxEnumeration<OxCornerTarget> {
    using OxEnumeration::OxEnumeration;
    // Corners are 0 to 3 and sides 4 to 7, so a corner's value equals its number and a test for
    // less than Left separates the two groups.
    enum Value { Corner0, Corner1, Corner2, Corner3, Left, Top, Right, Bottom };
    static constexpr const char* Identifiers[] = {"corner0", "corner1", "corner2", "corner3",
                                                  "left",    "top",     "right",   "bottom"};
};

// Sizes that a style defines.
struct OxStdMetric : OxEnumeration<OxStdMetric> {
    using OxEnumeration::OxEnumeration;
    enum Value {
        DefLayoutSpace,
        ScrollerLayoutSpace,
        XSpaceInContent,
        YSpaceInContent,
        XBorderInContent,
        YBorderInContent,
        DefaultListBoxItemHeight,
        ListBoxItemCheckBoxSize,
        DefaultTreeItemHeight,
        TreeItemCheckBoxSize,
        AlphaEnabled,
        AlphaDisabled,
        TabSetLeftSize,
        TabSetRightSize,
        TabSetOverlapSize,
        MenuBarLeftSize,
        MenuBarRightSize,
        MenuBarOverlapSize,
        CheckBoxIconSize,
        MaxStdIconSizeX,
        MaxStdIconSizeY,
        MaxStdBitmapSizeX,
        MaxStdBitmapSizeY,
        HSplitterSize,
        VSplitterSize,
        WindowBorderSizeX,
        WindowBorderSizeY
    };
    // The entries with "inoxcontent" differ from their value names. Styles have to use the text
    // given here: "xspaceincontent" isn't found, and Parse would return DefLayoutSpace for it.
    static constexpr const char* Identifiers[] = {"deflayoutspace",
                                                  "scrollerlayoutspace",
                                                  "xspaceinoxcontent",
                                                  "yspaceinoxcontent",
                                                  "xborderinoxcontent",
                                                  "yborderinoxcontent",
                                                  "defaultlistboxitemheight",
                                                  "listboxitemcheckboxsize",
                                                  "defaulttreeitemheight",
                                                  "treeitemcheckboxsize",
                                                  "alphaenabled",
                                                  "alphadisabled",
                                                  "tabsetleftsize",
                                                  "tabsetrightsize",
                                                  "tabsetoverlapsize",
                                                  "menubarleftsize",
                                                  "menubarrightsize",
                                                  "menubaroverlapsize",
                                                  "checkboxiconsize",
                                                  "maxstdiconsizex",
                                                  "maxstdiconsizey",
                                                  "maxstdbitmapsizex",
                                                  "maxstdbitmapsizey",
                                                  "hsplittersize",
                                                  "vsplittersize",
                                                  "windowbordersizex",
                                                  "windowbordersizey"};
};

// System

// The values are those of OxThread::Priority.
struct OxThreadPriority : OxEnumeration<OxThreadPriority> {
    using OxEnumeration::OxEnumeration;
    // Without a Value enumeration of its own, this type is made from an integer only explicitly.
    // The identifiers count from 0, so "Normal" is 3, and an unknown text parses as 0, "Idle". A
    // change to the order of the thread priorities has to be repeated here.
    static constexpr const char* Identifiers[] = {"Idle", "Lowest",  "Low",     "Normal",
                                                  "High", "Highest", "Critical"};
};
