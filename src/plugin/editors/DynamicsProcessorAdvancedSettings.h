#pragma once

#include "gui/Window.h"
#include "plugin/follower/AttackReleaseProcessor.h"
#include "plugin/follower/DynamicsProcessorFollower.h"

// Window for how a level follower listens, and for the shapes of its attack and release. Settings change at
// once, but the follower has to apply them: OnNotify tells of each change.
class OxDynamicsProcessorAdvancedSettings : public OxWindow {
public:
    OxDynamicsProcessorAdvancedSettings(OxControl* owner, OxAttackReleaseProcessor& processor,
                                        OxAttackReleaseProcessor::Settings& detector,
                                        OxDynamicsProcessorFollower& sideChain, OxSynchronizer& lock,
                                        int kind);

private:
    void AddDetector(OxControl& column, OxAttackReleaseProcessor::Settings& detector,
                     OxDynamicsProcessorFollower& sideChain);
    void AddShapes(OxControl& column, OxAttackReleaseProcessor& processor, OxSynchronizer& lock);
    void OnEdit(OxOnNotifyParams*) { PostNotify(); }
    void OnMode(OxOnNotifyParams*);

    OxAttackReleaseProcessor::Settings& detector;
    OxControl *attackShape, *releaseShape;
};
