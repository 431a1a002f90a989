#pragma once

#include "plugin/AudioPlugin.h"

#include <algorithm>

// The pointers of one side's buses in the order in which the plug-in reads them. A copy of the host's, since
// the plug-in exchanges its entries.
class OxChannelPointers {
public:
    static int GetGroupCount(const OxStringList& channelNames, const OxAudioPlugin& plugin)
    {
        int groups = channelNames.GetCount() / std::max(1, plugin.GetChannelsPerBus());
        return std::min(groups, OxAudioPlugin::MaxGroups);
    }

    explicit OxChannelPointers(int groups)
    {
        std::fill_n(pointers, groups * OxAudioPlugin::channelStride, nullptr);
    }

    void SetGroup(int group, float** channels, int count)
    {
        std::copy_n(channels, std::min(count, OxAudioPlugin::channelStride), GetGroup(group));
    }
    void RepeatLast(int group, int count)
    {
        float** channels = GetGroup(group);
        std::fill(channels + count, channels + OxAudioPlugin::channelStride, channels[count - 1]);
    }
    float** Get() { return pointers; }

private:
    float** GetGroup(int group) { return pointers + group * OxAudioPlugin::channelStride; }

    float* pointers[OxAudioPlugin::MaxPointers];
};
