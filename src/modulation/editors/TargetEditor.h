#pragma once

#include "gui/Panel.h"
#include "gui/lists/ListBox.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"

// The parameters that a modulator or multiparameter moves: a list of them, and the settings of the selected
// one.
template <class T>
class OxTargetEditor : public OxPanel {
public:
    using Container = OxParameterToEditContainer<T>;
    enum class ListPlace { Above, Beside };

    OxTargetEditor(OxControl* parent, const OxString& id, Container& container, ListPlace place);
    ~OxTargetEditor() override;

    void Rebuild();            // others have changed the targets
    void Actualise() override; // or their settings
    // Loads other targets. When that throws, the old ones stay.
    template <class Function>
    void ReplaceTargets(Function replace)
    {
        values.Clear();
        settings->DeleteChildren(); // they are bound to the targets
        container.SetEdited(false);
        OxGuard(replace);
        container.SetEdited(true);
        Rebuild();
    }

    T& GetTarget() const // the selected one
    {
        auto targets = container.GetTargets();
        return *targets[std::min(selected, targets.GetCount() - 1)];
    }

protected:
    // How the selected target is moved; above it stands which parameter that is.
    virtual void AddSettings(OxControl& panel);
    template <class Function>
    void Change(Function change) // with the plug-in's state locked
    {
        OxLocker locker(container.Adapter.GetStateLock());
        change();
    }

    Container& container;
    OxControlList values;

private:
    void AddValue(OxControl& panel, int setting, const char* valueId, const char* label,
                  const char* valueHelp, OxValue* value);
    void AddShape(OxControl& panel);
    void AddCheckBox(OxControl& panel, const char* boxId, const char* text, const char* boxHelp,
                     OxRelaxed<bool>& state);
    void CreateSettings();
    void EnableSettings();

    void OnSelect(OxOnNotifyParams*);
    void OnCheck(OxOnItemParams<OxListItem*>* params);
    void OnAdd(OxOnClickParams*);
    void OnDelete(OxOnClickParams*);
    void OnChooseParameter(OxOnClickParams*);
    void OnEdit(OxOnNotifyParams*);
    void OnOption(OxOnNotifyParams*);
    void OnShape(OxOnNotifyParams*);

    int selected = 0;
    OxStringListBox* list;
    OxControl* settings; // made anew for each target
    OxControl *rangeMode, *useFirstRange;
    OxControl* positions[Container::SettingCount];
};

extern template class OxTargetEditor<OxLFOParameter>;
extern template class OxTargetEditor<OxMultiParameterParameter>;
