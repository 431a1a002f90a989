/*
 * Shows a plug-in's editor in a window while a second thread plays a sound through the plug-in
 * over and over. The calling thread serves the window until it is closed, then ends the other
 * through `ended`. Nothing here calls SetUp, so the host must come ready for the sound's rate and
 * for `block` frames.
 */
#include "host/EditorSession.h"

#include "host/HostWindow.h"
#include "host/Speaker.h"

#include <algorithm>
#include <atomic>
#include <stdexcept>
#include <thread>

namespace {

void PlayLoop(Host& host, const Sound& sound, int block, const std::atomic<bool>& ended)
{
    int frames = sound.GetFrameCount();
    std::vector<std::vector<float>> inputs(host.GetInputCount(), std::vector<float>(block));
    std::vector<std::vector<float>> outputs(std::max(2, host.GetOutputCount()), std::vector<float>(block));
    std::vector<float*> inputPointers, outputPointers;
    for (auto& input : inputs)
        inputPointers.push_back(input.data());
    for (auto& output : outputs)
        outputPointers.push_back(output.data());
    Speaker speaker(sound.sampleRate);
    for (int position = 0; !ended; position = (position + block) % frames) {
        for (size_t c = 0; c < inputs.size(); c++) {
            // Inputs beyond the sound's channels repeat its last one, so a mono sound feeds them
            // all.
            const auto& channel = sound.channels[std::min(c, sound.channels.size() - 1)];
            // The sound wraps within a block: with 100 frames and blocks of 64, the second takes
            // frames 64 to 99 and then 0 to 27.
            for (int i = 0; i < block; i++)
                inputs[c][i] = channel[(position + i) % frames];
        }
        host.Process(inputPointers.data(), outputPointers.data(), block);
        speaker.Play(outputPointers.data(), block);
    }
}

} // namespace

void RunEditor(Host& host, const Sound& sound, int block)
{
    if (sound.GetFrameCount() == 0)
        throw std::runtime_error("There is no sound to play.");
    EventLoop loop;
    HostWindow window(loop, host.GetName());
    Host::EditorSize size = host.GetEditorSize();
    if (size.width <= 0)
        throw std::runtime_error("The plug-in has no editor.");
    window.Show(size.width, size.height);
    window.onResized = [&](int width, int height) { host.ResizeEditor({width, height}); };
    host.onEditorResized = [&](Host::EditorSize wanted) { window.Resize(wanted.width, wanted.height); };
    if (!host.OpenEditor(window.GetId(), loop))
        throw std::runtime_error("The editor can't be opened.");

    std::atomic<bool> ended = false;
    std::thread player([&] { PlayLoop(host, sound, block, ended); });
    while (!window.IsClosed())
        loop.Serve(100);
    // Processing ends before the editor closes, and the editor before its window, which goes on
    // return.
    ended = true;
    player.join();
    host.CloseEditor();
}
