#pragma once

#include "gui/Control.h"
#include "modulation/editors/ActivePresetsView.h"
#include "plugin/editors/PluginParameters.h"

class OxAudioEffectPluginToAudioPluginAdapter;
class OxButton;
class OxCheckBox;
class OxControllerEditor;
class OxMenu;
class OxTracker;

// The editor of an effect with modulation: buttons in its caption, the effect's parameters, and below them
// the modulators and multiparameters. The object stays while editors come and go.
class OxModulationEditor : public OxEventTarget {
public:
    using Adapter = OxAudioEffectPluginToAudioPluginAdapter;

    explicit OxModulationEditor(Adapter& adapter);
    ~OxModulationEditor() override;

    void Create(OxControl& newEditor);
    void Destroy();            // before the controls go
    void Update();             // by the editor's timer
    void Show(uint32_t parts); // of OxModulationView, as they are now
    void OpenControllerEditor(int row, bool learn);

    // Audio thread, for windows that wait for the user to touch a controller
    void OnMIDIController(int channel, int controller) { touchedController = Join(channel, controller); }
    void OnMIDINote(int channel, int note) { touchedNote = Join(channel, note); }

private:
    enum Command { ShowPresets = 0, Randomize = 2, RandomizeEnabled = 3, EnableModulators = 5 };
    static constexpr int Count = 4; // of modulators and of multiparameters

    struct ModulatorButton {
        OxButton* button = nullptr;
        OxCheckBox* enable = nullptr;
    };
    struct MultiParameterButton {
        OxButton* button = nullptr;
        OxControl* slider = nullptr; // one of the two is shown
        OxButton* toggle = nullptr;
    };

    // What arrives on the audio thread, until the next update
    static constexpr int Nothing = -1;
    static int Join(int channel, int number) { return channel << 8 | number; }

    void ConnectParameters();
    void CreateCaption();
    void CreateModulatorButtons(OxControl& container);
    void CreateMultiParameterButtons(OxControl& container);
    template <class Container>
    OxButton* CreateButton(OxControl& row, const char* name, Container& container, const char* help,
                           const char* menuHelp);
    template <class Window, class Container>
    void OpenWindow(Container& container);
    void ShowModulators();
    void ShowMultiParameters();

    void OnBypass(OxOnItemParams<OxCaptionButton*>*);
    void OnModulatorClick(OxOnClickParams* params);
    void OnMultiParameterClick(OxOnClickParams* params);
    void OnWindowClose(OxOnNotifyParams*) { windowClosed.Post({}); }
    void OnWindowClosed(OxOnNotifyParams*);
    void OnModulatorsClick(OxOnClickParams*);
    void OnModulatorsMenu(OxOnNotifyParams*);
    void OnPanic(OxOnItemParams<OxCaptionButton*>*);

    Adapter& adapter;
    OxControl* editor = nullptr;
    OxOwnedPointer<OxActivePresetsView> activePresets; // while there are any
    OxPluginParameters* parameters = nullptr;
    OxOwnedPointer<OxMenu> menu; // of all modulators
    bool bypass = false;         // as it is shown
    ModulatorButton modulators[Count];
    MultiParameterButton multiParameters[Count];
    OxOwnedPointer<OxControl> windows[2 * Count]; // of modulators, then of multiparameters
    OxOwnedPointer<OxControllerEditor> controllerEditor;
    std::atomic<int> touchedController = Nothing, touchedNote = Nothing;
    OxOnNotify windowClosed; // after that has happened
};
