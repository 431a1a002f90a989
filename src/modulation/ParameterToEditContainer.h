#pragma once

#include "modulation/LFOParameter.h"
#include "modulation/MultiParameterParameter.h"

#include <atomic>

class OxAudioEffectPluginToAudioPluginAdapter;
class OxMenu;

// Counts the calls that run inside each other.
class OxNesting {
public:
    explicit OxNesting(std::atomic<int>& depth) : depth(depth), isNested(depth++ > 0) {}
    OxNesting(const OxNesting&) = delete;
    ~OxNesting() { depth--; }
    explicit operator bool() const { return isNested; }

private:
    std::atomic<int>& depth;
    const bool isNested;
};

// What modulators and multiparameters have in common: the parameters that they move. There is always one, and
// the first record stays the same object, since the host automates its settings; those of the next three are
// automated through descriptors of the container's own.
//
// The plug-in's state lock guards all of it: whoever changes the targets takes it, and processing holds it.
template <class T>
class OxParameterToEditContainer : public OxEventTarget {
public:
    using Target = T;
    enum Setting { Value, MaxValue, Range, SettingCount };
    static constexpr int AutomatedTargets = 4;

    explicit OxParameterToEditContainer(OxAudioEffectPluginToAudioPluginAdapter& adapter);
    ~OxParameterToEditContainer() override;

    virtual void CloseEditor() {}       // soon
    void SetEdited(bool on);            // while an editor is bound to the targets, removed ones live on
    OxList<OxBorrowed<T>> GetTargets(); // for editors: a host in a hurry loads others beside them
    virtual void BuildMenu(OxMenu&) {}  // adds to the learn menu; ids from 10 on
    virtual void OnMenuCommand(int /*id*/) {}

    T& GetFirstTarget() const { return *first; }          // any thread
    OxParameterInfo& GetSetting(int target, int setting); // one of the first four, as the host sees it
    bool HasAssignedTarget() const { return Targets.GetCount() > 1 || first->ParameterEnabled; }

    virtual void OnTargetEdited() {} // how it is moved; under the lock
    virtual void EnableTarget(T& target, bool on) { target.ParameterEnabled = on; }
    void AddTarget(T* target); // owned from now on
    void InsertTarget(int index, T* target);
    void RemoveTarget(int index); // the only one is disabled instead
    void ResetTargets();          // one target that is off
    void ResolveTargets();        // call it after the plug-in's parameters have changed
    void SyncTargetEditValues();  // takes over what the host has automated, and shows it the rest

    // Learning: parameters that the user moves become targets.
    void StartLearn(bool clear);
    void LearnAutomation(int parameter, double position);
    void FinishLearn();
    virtual void OnLearn() {}                   // under the lock
    virtual void OnLearned() {}                 // without it
    void OnLearnClick(OxOnClickParams* params); // ends it, or opens the menu over the button

    OxAudioEffectPluginToAudioPluginAdapter& Adapter;
    OxList<T*> Targets;
    bool Learning = false;

protected:
    void DropFurtherTargets(); // closes the editor that shows them
    // As elements "Parameter"; older documents have a single target in the owner's element.
    void StoreTargets(const OxStoreContext& context);
    virtual void StoreTarget(const OxStoreContext& context, T& target) = 0;

private:
    void OnLearnMenu(OxOnNotifyParams*);

    // Positions of a target read as values of the parameter that the first one moves.
    struct TargetUnit : OxUnit {
        explicit TargetUnit(OxParameterToEditContainer& owner) : owner(owner) {}
        OxString Format(double value) const override;
        double Parse(const OxString& text) const override;

        OxParameterToEditContainer& owner;
    } targetUnit{*this};

    template <class Keep>
    void KeepTargets(Keep keep);
    void DropTarget(int index);
    template <class Visit>
    void VisitEditSettings(Visit visit);
    void ShowTargetsToHost(); // whatever it has automated before

    T* const first = new T;
    OxOwnedPointer<OxMenu> menu; // that was shown last
    int editorCount = 0;
    OxList<T*> dropped; // removed, but the editor is still bound to them
    OxParameterInfo editSettings[AutomatedTargets - 1][SettingCount];
    double editCache[AutomatedTargets - 1][SettingCount]; // what both had when they were last compared
    // That parameter may be one of this very container, which then reads as a percentage.
    std::atomic<int> formatDepth = 0, parseDepth = 0;
};

extern template class OxParameterToEditContainer<OxLFOParameter>;
extern template class OxParameterToEditContainer<OxMultiParameterParameter>;
