/*
 * Bridges a jump by gliding from the last sample that was put out to the new signal. Other threads
 * leave a request in an atomic state; Begin takes it and sets both fade positions, which FadeIn
 * and FadeOver carry on over as many blocks as needed.
 */
#include "plugin/OutputSeam.h"

#include <algorithm>

void OxOutputSeam::Restart()
{
    int continuous = Continuous;
    // Fresh must survive this: without earlier sound there is nothing to fade from.
    state.compare_exchange_strong(continuous, Restarted);
}

void OxOutputSeam::Begin(bool isLost)
{
    // A lost block leaves the request for the next one that is processed.
    int current = isLost ? (int)Continuous : state.exchange(Continuous);
    if (current == Fresh) {
        inputPosition = outputPosition = Length;
    } else if (current == Restarted || isLost != wasLost) {
        outputPosition = 0;
        std::copy_n(last, MaxChannels, start);
    }
    if (current == Restarted)
        inputPosition = 0;
    wasLost = isLost;
}

float OxOutputSeam::GetShare(int position)
{
    float x = float(position + 1) / Length;
    return x * x * (3 - 2 * x);
}

void OxOutputSeam::FadeIn(float** inputs, int channelCount, int count)
{
    int length = std::min(count, Length - inputPosition);
    for (int i = 0; i < channelCount; i++)
        for (int k = 0; k < length; k++)
            inputs[i][k] *= GetShare(inputPosition + k);
    inputPosition += length;
}

void OxOutputSeam::FadeOver(float** outputs, int channelCount, int count)
{
    int length = std::min(count, Length - outputPosition);
    for (int i = 0; i < channelCount; i++) {
        float* output = outputs[i];
        // A buffer shared with the channel before is faded already.
        if (!output || (i && output == outputs[i - 1]))
            continue;
        for (int k = 0; k < length; k++)
            output[k] = start[i] + GetShare(outputPosition + k) * (output[k] - start[i]);
        last[i] = output[count - 1];
    }
    outputPosition += length;
}
