/*
 * Shows the parameter panel of a small plugin in a test window and checks which areas it lays out,
 * how a row of groups collapses and what its owner hears about an edit. The fixture creates the
 * plugin through the same entry function that a host would call, and Show() then builds a panel
 * from the flags of the parameter table and the options of the panel's owner. Every Show()
 * replaces the window, so a panel reference is valid only until the next call.
 */
#include "gui/TestWindow.h"
#include "gui/controls/CheckBox.h"
#include "gui/layouts/LayoutSide.h"
#include "plugin/editors/PluginParameters.h"
#include "plugin/inner/AudioEffectPlugin.h"
#include "plugin/parameters/ParameterFactory.h"
#include "support/Find.h"
#include "support/Text.h"

namespace {
using Table = OxPluginParameterTable;

// Two groups in a row, one below them, and a control of its own in each area that it gets.
struct Effect : OxPlugin {
    // These are positions in infos, and the panel's control ids are numbered after them: First is
    // "Group1", Second is "Group2" and Third is "Group4", because the switch between them takes
    // number 3.
    enum { Before, First, Second, Switch, Third, InfoCount };

    Effect()
    {
        infos[Before].InitSwitch("Before", "Before", "", false);
        infos[First].InitGroup("First", "", true, "First");
        infos[Second].InitGroup("Second", "", true, "Second");
        infos[Switch].InitSwitch("Switch", "Switch", "", false);
        infos[Third].InitGroup("Third", "", false, "Third");
        parameters.Descriptors = infos;
        parameters.DescriptorCount = InfoCount;
    }
    void CreateEditor(const OxPluginEditorAreas& areas) override
    {
        // Either area can be null, depending on the table's flags. The spacer's width of 50 comes
        // back in the expected widths of the right area.
        for (OxControl* area : {areas.user, areas.right})
            if (area)
                (new OxLayoutTop(area))->Add(new OxSpacer(area, "own", {50, 50}));
    }

    OxParameterInfo infos[InfoCount];
};

intptr_t Enter(void* instance, int opcode, OxPluginCallData* data)
{
    // The first call comes without an instance and creates the effect, which then handles that
    // same opcode. Later calls bring the instance along.
    return (instance ? static_cast<Effect*>(instance) : new Effect)->Dispatch(opcode, *data);
}

class ParameterPanel : public testing::Test {
protected:
    ParameterPanel() { CreateAudioEffectPluginHost(Enter, "Effect", host); }
    ~ParameterPanel() override
    {
        // The panel in the window was built on *host, so it has to go before the host does. Left
        // to the member's own destructor, the window would outlive the host, since members are
        // destroyed after this body.
        window.reset();
        delete host;
    }

    OxPluginParameters& Show(uint32_t flags, int options)
    {
        window = std::make_unique<TestWindow>();
        window->size.x = 1000;
        // The flags have to be in the table before the panel is constructed, as it gets them
        // through the host.
        host->parameterTable->Flags = flags;
        auto* panel = new OxPluginParameters(window.get(), "panel", *host, parameters, 0, options);
        window->SetClientControl(panel);
        window->RealizeWindow();
        // Of these 1004 the content gets 1000, as the case with a container shows.
        window->size = {1004, 400};
        window->ArrangeAll();
        return *panel;
    }

    OxAudioEffectPluginHost* host = nullptr;
    OxInnerParameters parameters;
    std::unique_ptr<TestWindow> window;
};
} // namespace

TEST_F(ParameterPanel, HasAreasAsTheTableAndTheOwnerSay)
{
    constexpr int Areas = Table::PanelUserAreas, Side = Table::PanelRightSide, Split = Table::PanelSplit;
    // Wherever there is a right area, the two widths add up to 997, for example 633 + 364 or 924 +
    // 73, and 3 go to neither. With PanelRightSide the right area is just as wide as its content,
    // and PanelSplit then makes no difference.
    struct {
        uint32_t flags;
        int options;
        const char* areas; // with their widths in a window of 1000
    } cases[] = {
        {0, 0, ""},
        {Areas, 0, " standard 633 user 633 right 364"},
        {Areas | Side, 0, " standard 947 user 947 right 50"},
        {Areas | Side | Split, 0, " standard 947 user 947 right 50"},
        {Areas | Split, 0, " standard 924 user 924 right 73"},
        {Areas, OxPluginParameters::OneArea, " standard 633"},
        {0, OxPluginParameters::Scrolls, " container 1000"},
        {Table::PanelNoScroll, OxPluginParameters::Scrolls, ""},
    };
    for (auto& [flags, options, expected] : cases) {
        auto& panel = Show(flags, options);
        std::string areas;
        // Areas that don't exist are left out of the text, and the others appear in the order of
        // this list, not in that of the layout.
        for (const char* id : {"container", "standard", "user", "right"})
            if (auto* area = FindIfAny<OxControl>(panel, id))
                areas += " " + (id + (" " + std::to_string(area->size.x)));
        EXPECT_EQ(areas, expected);
    }
}

TEST_F(ParameterPanel, CollapsesARowAtOnce)
{
    auto& panel = Show(0, OxPluginParameters::Collapsible);
    std::string collapsible;
    for (const char* id : {"MainContainer", "Group1", "Group2", "Group4"})
        if (Find<OxControl>(panel, id).Is(OxControlFlag::Collapsable))
            collapsible += id;
    // The last group of a row carries the flag for the whole row, so neither the first group nor
    // the container around the row has it.
    EXPECT_EQ(collapsible, "Group2Group4");
    Find<OxControl>(panel, "Group2").SetCollapsed(true);
    for (const char* id : {"MainContainer", "Group1"})
        EXPECT_TRUE(Find<OxControl>(panel, id).IsCollapsed()) << id;
    EXPECT_FALSE(Find<OxControl>(panel, "Group4").IsCollapsed());
}

TEST_F(ParameterPanel, TellsItsOwnerOfEdits)
{
    struct : OxEventTarget {
        // Copies the parameters of the event, so that they can be examined after the click has
        // returned.
        void OnEdited(OxOnPluginParameterChangeParams* params) { edited = *params; }
        OxOnPluginParameterChangeParams edited;
    } owner;
    auto& panel = Show(0, 0);
    // The listener's type has no name, so decltype is the way to get at its method.
    panel.ParameterEdited.AddHandler(&owner, &decltype(owner)::OnEdited);
    auto& control = Find<OxCheckBox>(panel, "Switch");
    window->Click(control, {5, 5});
    EXPECT_EQ(owner.edited.sender, &panel);
    EXPECT_EQ(owner.edited.values[0], (intptr_t)&control);
    // The index counts all descriptors, groups included, which makes it 3 for the switch.
    EXPECT_EQ(owner.edited.values[1], Effect::Switch);
}
