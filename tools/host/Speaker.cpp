/*
 * Plays sound by piping raw float samples to the first player program found, pacat or aplay. Play
 * also sets the pace for its caller: a full pipe makes it wait, and without a player it sleeps for
 * as long as the block would last.
 */
#include "host/Speaker.h"

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <string>
#include <thread>

Speaker::Speaker(double sampleRate) : sampleRate(sampleRate)
{
    std::string rate = std::to_string((int)sampleRate);
    const struct {
        const char* name;
        std::string options;
    } players[] = {
        {"pacat", "-p --format float32le --channels 2 --latency-msec 20 --rate " + rate},
        {"aplay", "-q -t raw -f FLOAT_LE -c 2 --buffer-time 40000 -r " + rate},
    };
    std::signal(SIGPIPE, SIG_IGN); // the player may end first
    for (const auto& each : players) {
        std::string name = each.name;
        // Looked up first, because popen starts a shell and succeeds even if the player doesn't
        // exist.
        if (std::system(("command -v " + name + " >/dev/null").c_str()) != 0)
            continue;
        pipe = popen((name + " " + each.options + " 2>/dev/null").c_str(), "w");
        if (!pipe)
            continue;
        // 4096 bytes are 512 stereo frames of float samples, about 11 ms at 48 kHz.
        fcntl(fileno(pipe), F_SETPIPE_SZ, 4096); // what waits in it is heard late
        return;
    }
    std::fputs("Nothing is heard: there is neither pacat nor aplay.\n", stderr);
}

Speaker::~Speaker()
{
    if (pipe)
        pclose(pipe);
}

void Speaker::Play(float* const* channels, int frames)
{
    mixed.clear();
    // Interleaves left and right as the players expect it; channels must hold two pointers.
    for (int i = 0; i < frames; i++)
        for (int side = 0; side < 2; side++)
            mixed.push_back(channels[side][i]);
    // Flushed with each block, so that nothing lingers in the stream's buffer. A failure means
    // that the player has ended, and from then on Play only keeps time.
    if (pipe &&
        (std::fwrite(mixed.data(), sizeof(float), mixed.size(), pipe) != mixed.size() || std::fflush(pipe))) {
        pclose(pipe);
        pipe = nullptr;
        std::fputs("Nothing is heard: there is no sound card.\n", stderr);
    }
    if (!pipe)
        std::this_thread::sleep_for(std::chrono::duration<double>(frames / sampleRate));
}
