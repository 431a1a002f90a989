/*
 * Builds the panel for an inner plug-in's parameters out of its descriptor table and carries the
 * user's edits back. The constructor runs a Builder once, which goes through the descriptors in
 * the order shown and leaves a pointer to each placed control in the GroupControls slot of the
 * panel's mode. Later work relies on these slots: ShowParameter goes from an index to its
 * controls, FindIndex from a control to its index. An edit goes to the host first, then refreshes
 * the controls, then is posted as ParameterEdited. The slots lie in the host's table, so the host
 * must outlive the panel.
 */
#include "plugin/editors/PluginParameters.h"

#include "core/Format.h"
#include "gui/CaptionButton.h"
#include "gui/controls/Button.h"
#include "gui/controls/EnableButton.h"
#include "gui/controls/Scroller.h"
#include "gui/controls/Static.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutOccupyBorder.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/presets/PresetBar.h"
#include "gui/styles/Style.h"
#include "plugin/editors/ParameterBinding.h"
#include "plugin/editors/ParameterControl.h"
#include "plugin/parameters/ParameterFactory.h"

namespace {
constexpr double FineStep = 0.0005; // of the range of a value

// A parameter with neither flag, or with both, appears in both modes. With ShowInMode1 alone it
// fails both tests in Main and passes the first one in Advanced.
bool IsShownIn(const OxParameterInfo& info, OxPluginParameters::Mode mode)
{
    // Indexed by Mode, so the order must follow Main = 0 and Advanced = 1; !mode then picks the
    // flag of the other mode.
    constexpr uint32_t Flags[] = {OxParameterInfo::ShowInMode0, OxParameterInfo::ShowInMode1};
    return !info.Has(OxParameterInfo::HiddenFromPanel) && (info.Has(Flags[mode]) || !info.Has(Flags[!mode]));
}

} // namespace

// Goes through the table and puts each control where the last group has left off.
class OxPluginParameters::Builder {
public:
    // Binds a reference to the table, so host.parameterTable must be set before a panel is made.
    explicit Builder(OxPluginParameters& panel) : panel(panel), table(*panel.host.parameterTable) {}

    OxPluginEditorAreas Build()
    {
        OxPluginEditorAreas areas = CreateAreas();
        OxList<int> order = GetOrder();
        // An empty table still gets its areas, and order[0] below is sure to exist.
        if (order.IsEmpty())
            return areas;
        // Needs rows from CreateAreas, and chooses the container to which the first grid is
        // attached.
        BeginFirstRow(order);
        // The first entry sets the count for groups that give none of their own; 0 becomes 1.
        columns = std::max(1, panel.GetInfo(order[0]).Columns[panel.arrangement]);
        // Two cells for each column, one for the label and one for the control: 3 columns make a
        // grid of 6.
        grid = new OxLayoutGrid(container, 2 * columns);
        bool hasAdvanced = false;
        for (int place = 0; place < order.GetCount(); place++) {
            const OxParameterInfo& info = panel.GetInfo(order[place]);
            // Noted before the test for the mode, because in Main a parameter that is only for
            // Advanced fails that test and would never count.
            hasAdvanced |= info.Has(OxParameterInfo::ShowInMode1);
            if (IsShownIn(info, panel.mode))
                Add(order[place], place == 0);
        }
        // The Advanced panel is built by this same code; without the test for Main it would open
        // yet another one inside itself, without end.
        if (hasAdvanced && panel.mode == Main)
            AddAdvancedWindow();
        return areas;
    }

private:
    bool Has(OxPluginParameterTable::Flag flag) const { return table.Flags & flag; }

    OxPluginEditorAreas CreateAreas()
    {
        OxControl* whole = &panel;
        // From here on whole is the inner container of the scroller, so that all areas made below
        // scroll with it.
        if ((panel.options & Scrolls) && !Has(OxPluginParameterTable::PanelNoScroll)) {
            auto* scroller = new OxScroller(&panel, "container");
            panel.SetClientControl(scroller);
            whole = &scroller->GetContainer();
        }
        if (panel.options & OneArea) {
            rows = new OxContainer(whole, "standard");
            (new OxLayoutLeft(whole))->Add(rows);
            // With no user area the constructor doesn't call OpenEditor; the destructor tests the
            // same option before CloseEditor.
            return {};
        }
        // An Advanced panel is never divided, whatever the table says.
        if (panel.mode == Advanced || !Has(OxPluginParameterTable::PanelUserAreas)) {
            rows = whole;
            return {whole, nullptr};
        }
        // When split, rows and user share the left half and right is the other half. With a right
        // side alone, right is docked at that edge and the others stay in whole. With neither,
        // rows and user are laid out from the left and right becomes the client control.
        bool isSplit = Has(OxPluginParameterTable::PanelSplit);
        bool hasSide = Has(OxPluginParameterTable::PanelRightSide);
        OxPluginEditorAreas areas;
        areas.right = new OxContainer(whole, "right");
        OxControl* left = whole;
        if (isSplit) {
            left = new OxContainer(whole, "left");
            auto* halves = new OxLayoutHorizontal(whole);
            halves->Add(left);
            halves->Add(areas.right);
            if (hasSide)
                areas.right->layoutRatio.x = 0;
            else
                for (OxControl* half : {left, areas.right})
                    half->Set(OxControlFlag::RatioFromMinimal);
        } else if (hasSide) {
            (new OxLayoutRight(whole))->Add(areas.right);
        }
        rows = new OxContainer(left, "standard");
        rows->layoutRatio.y = 0;
        areas.user = new OxContainer(left, "user");
        // The two layouts are unrelated pointer types to the conditional operator, so one is cast
        // to their common base.
        OxLayout* layout =
            isSplit || hasSide ? (OxLayout*)new OxLayoutVertical(left) : new OxLayoutLeft(left);
        layout->Add(rows);
        layout->Add(areas.user);
        if (!isSplit && !hasSide)
            whole->SetClientControl(areas.right);
        return areas;
    }

    // Inner indices as they are shown: some arrangements move a parameter by some places.
    OxList<int> GetOrder() const
    {
        // Begins with table order, then takes each moved parameter out and puts it back at its
        // distance. With four entries, a move of 2 for parameter 1 turns 0 1 2 3 into 0 2 3 1. The
        // new place must stay within the list.
        OxList<int> order;
        for (int i = 0; i < table.DescriptorCount; i++)
            order.Add(i);
        for (int i = 0; i < table.DescriptorCount; i++)
            if (int distance = panel.GetInfo(i).Moves[panel.arrangement]) {
                // Searched for, since earlier moves may have shifted it away from place i.
                int place = order.IndexOf(i);
                order.RemoveAt(place);
                order.Insert(place + distance, i);
            }
        return order;
    }

    // A group that begins a column stands beside what comes before it, also when it is the first one.
    void BeginFirstRow(const OxList<int>& order)
    {
        // Controls that come before any group lie directly in rows, unless the first group shown
        // asks to stand beside them.
        container = rows;
        for (int index : order) {
            const OxParameterInfo& info = panel.GetInfo(index);
            if (info.Kind != OxParameterInfo::GroupKind || !IsShownIn(info, panel.mode))
                continue;
            if (!info.GetBreak(panel.arrangement))
                return;
            // Gives those early controls a container in the first row. AddGroup then finds a row
            // already begun and adds the group next to it.
            container = new OxContainer(rows, "MainContainer");
            row = new OxLayoutTop(rows);
            row->Add(container);
            return;
        }
    }

    void Add(int index, bool isFirst)
    {
        OxParameterInfo& info = panel.GetInfo(index);
        int newColumns = info.Columns[panel.arrangement];
        if (info.Kind == OxParameterInfo::GroupKind) {
            // Groups fall back on the count of the first entry, not on that of the group before.
            AddGroup(index, newColumns > 0 ? newColumns : columns);
            return;
        }
        // A count on an ordinary parameter begins a new grid in the same container. Build has
        // already made the grid for the first place from the same number.
        if (newColumns > 0 && !isFirst)
            grid = new OxLayoutGrid(container, 2 * newColumns);
        // Goes into the caption of the last group that had a background, which need not be the
        // present container. Before there is such a group, the switch becomes an ordinary control.
        // A caption button gets no GroupControls slot; it is found through headerButtons.
        if (info.Kind == OxParameterInfo::SwitchKind && info.Switch.HeaderButton && headerGroup) {
            AddHeaderButton(index, *headerGroup, info.Caption, OxContentDataRef::FromLabel(info.Name),
                            info.Help, &info.Switch.Value);
            return;
        }
        // Stays true for an action button, which shows its name itself; otherwise
        // OxCreateParameterControl may change it.
        bool hasLabel = true;
        OxControl* control =
            info.Kind == OxParameterInfo::ActionKind
                ? new OxButton(container, info.Caption, OxContentDataRef::FromLabel(info.Name), &panel,
                               &OxPluginParameters::OnActionButton)
                : OxCreateParameterControl(*container, info, panel.arrangement, hasLabel, FineStep);
        if (control)
            Place(index, *control, hasLabel);
    }

    void Place(int index, OxControl& control, bool hasLabel)
    {
        OxParameterInfo& info = panel.GetInfo(index);
        // A control without a label of its own takes two cells, label first; one that has it spans
        // both. So each parameter fills one pair and the columns stay aligned.
        if (!hasLabel) {
            auto* label =
                new OxStatic(container, info.Caption + "Label", OxContentDataRef::FromLabel(info.Name));
            label->layoutBorder.x = 2;
            label->layoutRatio.x = 0;
            if (info.Has(OxParameterInfo::EmphasizedCaption))
                label->SetFont(OxStdFont::Bold);
            control.linkedControl = label;
            grid->AddFromXml(label);
        }
        grid->AddFromXml(&control);
        if (hasLabel)
            grid->SetSpan(&control, 2);
        // Filled before the handler is added, because OnEdit looks the sender up in these slots.
        info.GroupControls[panel.mode] = &control;
        control.SetEnabled(info.Has(OxParameterInfo::InUse));
        control.OnNotify.AddHandler(&panel, &OxPluginParameters::OnEdit);
        OxBindControlToParameter(control, panel.hostParameters.Find(index));
    }

    void AddGroup(int index, int groupColumns)
    {
        OxParameterInfo& info = panel.GetInfo(index);
        bool isBeside = info.GetBreak(panel.arrangement);
        // Even a group that wants to stand beside something begins a row when there is none yet.
        if (!isBeside || !row)
            row = new OxLayoutTop(rows);
        bool hasBackground = info.Has(OxParameterInfo::HasBackground);
        auto* group = new OxPanel(rows, "Group" + OxString::FromInt64(index), hasBackground);
        row->Add(group);
        group->minimalClientSize.x = 195;
        group->SetCaption(info.Name, OxCaptionType::Small);
        group->SetHelp(info.Help);
        group->Set(OxControlFlag::HelpGroup);
        group->Set(OxControlFlag::Collapsable,
                   (panel.options & Collapsible) || info.Has(OxParameterInfo::Collapsible));
        if (isBeside && container != rows) { // the last one of a row collapses all of it
            container->Set(OxControlFlag::Collapsable, false);
            // Here container is still the neighbour placed before; it changes to this group only
            // at the end.
            group->collapseNext = container;
        }
        group->SetEnabled(info.Has(OxParameterInfo::InUse));
        // A group without a background leaves headerGroup alone, so switches after it still go to
        // the earlier caption.
        if (hasBackground)
            headerGroup = group;
        else if (isBeside)
            new OxLayoutOccupyBorder(group, 8);
        if (info.Group.Icon)
            (new OxLayoutRight(group))
                ->Add(new OxStatic(group, "icon", OxContentDataRef::FromImage(info.Group.Icon)));
        if (info.PresetManager) {
            OxCreateRandomPresetButton(*group, *info.PresetManager);
            OxCreatePresetBar(*group, *info.PresetManager, false);
        }
        if (info.Group.Enable) {
            AddHeaderButton(index, *group, "enable", OxContentDataRef::FromStdIcon(OxStdIcon::Enable),
                            OxTranslate(OxEnableButton::Help), info.Group.Enable);
            // Sets the state at the start; ShowParameter repeats this whenever the group's switch
            // has changed.
            group->Set(OxControlFlag::ChildrenEnabled, *info.Group.Enable);
        }
        info.GroupControls[panel.mode] = group;
        // Parameters that follow go into this group and its new grid until the next group comes.
        container = group;
        grid = new OxLayoutGrid(group, 2 * groupColumns);
    }

    void AddHeaderButton(int index, OxControl& group, const OxString& name, const OxContentDataRef& content,
                         const OxString& help, const OxValueBinding<bool>& state)
    {
        // Stored with the index, which is the group's own for an enable button and the parameter's
        // for a switch.
        panel.headerButtons.Add({index, new OxCaptionButton(group, name, content, help, &panel,
                                                            &OxPluginParameters::OnHeaderButton, state)});
    }

    void AddAdvancedWindow()
    {
        OxString title = OxTranslate("Advanced settings");
        // Has no parent, as it becomes a window, but shares the host and its parameters. Of the
        // options it gets only Scrolls.
        auto* advanced = new OxPluginParameters(nullptr, panel.host.pluginName + "Advanced", panel.host,
                                                panel.hostParameters, panel.arrangement, Scrolls, Advanced);
        // Owned by the main panel, so it is destroyed with it and then clears its own slots.
        panel.advanced.Set(advanced);
        advanced->SetControlType(OxControlType::Window);
        advanced->CreateWindow(panel.topWindow, title);
        advanced->Set(OxControlFlag::SaveChildState, false); // it belongs to the plug-in
        auto* button = new OxButton(rows, "AdvancedButton", OxContentDataRef::FromLabel(title), &panel,
                                    &OxPluginParameters::OnAdvancedButton);
        (new OxLayoutTop(rows))->Add(button);
    }

    OxPluginParameters& panel;
    const OxPluginParameterTable& table;
    OxControl* rows = nullptr;      // holds the groups
    OxControl* container = nullptr; // the present one: holds the controls
    // Null until a row has begun
    OxLayoutTop* row = nullptr;
    OxLayoutGrid* grid = nullptr;
    int columns = 1; // of groups that don't tell
    // The last group with a background, or null
    OxControl* headerGroup = nullptr;
};

OxPluginParameters::OxPluginParameters(OxControl* parent, const OxString& id, OxPluginHost& host,
                                       const OxInnerParameters& hostParameters, int arrangement, int options,
                                       Mode mode)
    : OxPanel(parent, id, false), host(host), hostParameters(hostParameters), arrangement(arrangement),
      options(options), mode(mode)
{
    // The plug-in's editor is opened after the build, when the areas for its own controls are
    // there. Only the Main panel opens it, so the window of advanced settings doesn't open it a
    // second time.
    OxPluginEditorAreas areas = Builder(*this).Build();
    if (mode == Main && areas.user)
        host.OpenEditor(areas);
}

OxPluginParameters::~OxPluginParameters()
{
    if (mode == Main && !(options & OneArea))
        host.CloseEditor();
    // The table stays when the panel goes. A slot left filled would lead ShowParameter, which
    // visits the slots of all modes, to a deleted control.
    for (int i = 0; i < host.parameterTable->DescriptorCount; i++)
        GetInfo(i).GroupControls[mode] = nullptr;
}

// What others change

void OxPluginParameters::ShowParameter(int index)
{
    OxParameterInfo& info = GetInfo(index);
    // Visits the slots of both modes, so a change made in one window also shows in the other. A
    // slot is null where the parameter has no control.
    for (OxControl* control : info.GroupControls) {
        if (!control)
            continue;
        control->SetEnabled(info.Has(OxParameterInfo::InUse));
        if (info.Kind == OxParameterInfo::GroupKind && info.Group.Enable)
            control->Set(OxControlFlag::ChildrenEnabled, *info.Group.Enable);
        control->Actualise();
    }
    // Caption buttons are drawn by the style and may have no control at the moment; then there is
    // nothing to repaint.
    for (const HeaderButton& button : headerButtons)
        if (button.index == index)
            if (OxControl* control = GetStyle().GetCaptionButtonControl(*button.button))
                control->Invalidate();
}

void OxPluginParameters::ShowAll()
{
    for (int i = 0; i < host.parameterTable->DescriptorCount; i++)
        ShowParameter(i);
}

// What the user changes

int OxPluginParameters::FindIndex(const OxObject* control) const
{
    // The control must be in a slot of this mode, since the search ends only at a match. The
    // senders that come here were entered by Place.
    int index = 0;
    while (GetInfo(index).GroupControls[mode] != control)
        index++;
    return index;
}

void OxPluginParameters::Edited(OxControl* control, int index)
{
    // The host comes first, so that the refresh and the listeners see the state after the plug-in
    // has taken the change.
    host.SendParameterChange(index);
    ShowParameter(index);
    // The control travels as an integer; a listener has to cast it back to a pointer.
    ParameterEdited.Post({{nullptr, this}, {(intptr_t)control, index}});
}

void OxPluginParameters::OnEdit(OxOnNotifyParams* params)
{
    Edited(static_cast<OxControl*>(params->sender), FindIndex(params->sender));
}

void OxPluginParameters::OnHeaderButton(OxOnItemParams<OxCaptionButton*>* params)
{
    for (const HeaderButton& button : headerButtons) {
        if (button.button != params->item)
            continue;
        // For an enable button the index is that of its group, so the refresh also switches the
        // group's children on or off.
        Edited(GetStyle().GetCaptionButtonControl(*button.button), button.index);
        // Place binds ordinary controls to the host's parameter, but caption buttons have no such
        // binding, so their automation is sent here. Find gives null where the host has no
        // parameter for the index.
        if (ParameterBase* parameter = hostParameters.Find(button.index))
            parameter->SendAllAutomation();
    }
}

void OxPluginParameters::OnActionButton(OxOnClickParams* params)
{
    // Only buttons made for ActionKind have this handler, so the descriptor found here is one with
    // an action.
    int index = FindIndex(params->sender);
    GetInfo(index).Action(index);
}
