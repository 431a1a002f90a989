/*
 * Checks what is particular to VST 2.4, mostly by raw calls that a careful host wouldn't make. The
 * first two checks load the library themselves, because they look at the time before and after the
 * life of a normal host. The others each get a newly loaded Vst2Host from RunVst2Checks, so
 * nothing one of them upsets reaches the next. Many calls have no answer to compare: the check
 * passes if the plug-in survives them.
 */
#include "host/Checks.h"
#include "host/Vst2Host.h"
#include "support/VirtualDisplay.h"

#include <cstdlib>
#include <cstring>
#include <set>
#include <sys/wait.h>
#include <unistd.h>

using namespace Vst2;

namespace {

// Counts the calls other than the one for the version. CheckEntries sets it to 0 before each entry
// and reads it right after.
int callsBeforeReturn = 0;

intptr_t AnswerVersionOnly(Effect*, HostOp op, int32_t, intptr_t, void*, float)
{
    callsBeforeReturn += op != HostOp::GetVersion;
    return op == HostOp::GetVersion ? InterfaceVersion : 0;
}

// Answers 0 to the question for the version as well, which the plug-in has to take as a reason to
// refuse.
intptr_t AnswerNothing(Effect*, HostOp, int32_t, intptr_t, void*, float)
{
    return 0;
}

// Goes through both exported names with the same steps: refused without a version, then created,
// opened and closed. The library stays loaded throughout, so the second round also shows that the
// first left nothing in the way.
std::string CheckEntries(const std::string& plugin)
{
    Library library(plugin);
    for (const char* name : {"VSTPluginMain", "main"}) {
        auto entry = library.Get<EntryFunction>(name);
        Expect(!entry(AnswerNothing), std::string(name) + " accepts a host without a version");
        callsBeforeReturn = 0;
        Effect* effect = entry(AnswerVersionOnly);
        Expect(callsBeforeReturn == 0, "the host is called before it has the effect");
        Expect(effect && effect->magic == Magic, std::string(name) + " gives no effect");
        Expect(effect->hostData[0] == 0 && effect->hostData[1] == 0, "the host's fields aren't empty");
        // All bits are set, so a plug-in that clears or uses the fields while it opens is noticed.
        effect->hostData[0] = effect->hostData[1] = -1; // a host may keep anything there
        effect->dispatch(effect, EffectOp::Open, 0, 0, nullptr, 0);
        Expect(effect->hostData[0] == -1 && effect->hostData[1] == -1, "the host's fields are touched");
        Expect(effect->dispatch(effect, EffectOp::Close, 0, 0, nullptr, 0) == 1, "close isn't answered by 1");
    }
    return "";
}

// Scanners look at an effect and unload the library without closing it. Some hosts never serve its editor.
std::string CheckUnloading(const std::string& plugin)
{
    // Done in a child process, since a crash here would otherwise end the whole run.
    pid_t child = fork();
    if (child == 0) {
        uintptr_t window = VirtualDisplay::Get().OpenWindow(0, 0, 100, 100);
        {
            // The library goes at the inner brace, while two effects and their editors are still
            // open. Nobody calls IdleEditor in between.
            Library library(plugin);
            auto entry = library.Get<EntryFunction>("VSTPluginMain");
            for (int i = 0; i < 2; i++) {
                Effect* effect = entry(AnswerVersionOnly);
                effect->dispatch(effect, EffectOp::Open, 0, 0, nullptr, 0);
                effect->dispatch(effect, EffectOp::OpenEditor, 0, 0, (void*)window, 0);
            }
        }
        usleep(500000); // a thread that is left runs into nothing
        std::exit(0);   // ends the display, too
    }
    // Stays -1 if waiting fails, so that this counts as a failure too. A child that ends by a
    // signal doesn't give 0 either: signal 11 gives 11, or 139 with a core dump.
    int status = -1;
    waitpid(child, &status, 0);
    Expect(status == 0, "the process ends with status " + std::to_string(status));
    return "";
}

std::string CheckRecord(Vst2Host& host)
{
    const Effect& effect = *host.GetEffect();
    Expect(effect.flags & CanReplace && effect.processReplacing, "replacing isn't offered");
    // A plug-in without the flag isn't asked for a chunk here.
    Expect(!(effect.flags & HasChunks) || !host.SaveState().empty(),
           "chunks are announced, but none is given");
    Expect(effect.getParameter && effect.setParameter, "parameters can't be reached");
    Expect(host.Call(EffectOp::GetInterfaceVersion) == InterfaceVersion,
           "the interface's version isn't 2400");
    for (int op : {9, 43, 61, 80, 1000, -1, 0x7FFFFFFF})
        Expect(host.Call((EffectOp)op) == 0, "unknown call " + std::to_string(op) + " isn't answered by 0");
    for (const char* text : {"receiveVstEvents", "receiveVstMidiEvent", "sendVstEvents", "sendVstMidiEvent",
                             "receiveVstTimeInfo", "bypass", "", "no such thing"}) {
        intptr_t answer = host.Call(EffectOp::CanDo, 0, 0, (void*)text);
        // The three answers allowed are -1 for no, 0 for unknown and 1 for yes.
        Expect(answer >= -1 && answer <= 1, std::string("odd answer to canDo ") + text);
    }
    return "";
}

// Reads the length from the first byte and then wants that many bytes of the form 10xxxxxx. For C3
// A9 it expects one more and finds it. A character cut off by the end fails at the zero, so
// nothing behind the end is read. The text must have an end.
bool IsUTF8(const char* text)
{
    while (uint8_t first = *text++) {
        int more = first < 0x80 ? 0 : first < 0xC0 ? -1 : first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
        if (more < 0)
            return false;
        for (; more > 0; more--)
            if ((*text++ & 0xC0) != 0x80)
                return false;
    }
    return true;
}

// The text must end within `size` bytes and nothing may be written behind it.
void CheckText(Vst2Host& host, EffectOp op, int index, size_t size, bool required)
{
    char text[300];
    // No byte of the pattern is zero, so a text that was not ended shows, as does any other byte
    // written behind size. The size must not exceed the 300 bytes.
    std::memset(text, 0x55, sizeof text);
    host.Call(op, index, 0, text);
    std::string call = "text of call " + std::to_string((int)op) + ", index " + std::to_string(index);
    Expect(std::memchr(text, 0, size), call + " has no end within " + std::to_string(size) + " bytes");
    // Comes after the search for the end, without which it could run out of the buffer.
    Expect(IsUTF8(text), call + " isn't UTF-8");
    for (size_t i = size; i < sizeof text; i++)
        Expect(text[i] == 0x55, call + " is written beyond its size");
    Expect(text[0] || !required, call + " is empty");
}

std::string CheckTexts(Vst2Host& host)
{
    CheckText(host, EffectOp::GetEffectName, 0, EffectNameSize, true);
    CheckText(host, EffectOp::GetVendorName, 0, VendorTextSize, true);
    CheckText(host, EffectOp::GetProductName, 0, VendorTextSize, true);
    // A parameter must have a name, but its display and label may be empty.
    for (int i = 0; i < host.GetEffect()->parameterCount; i++) {
        CheckText(host, EffectOp::GetParameterName, i, ParameterTextSize, true);
        CheckText(host, EffectOp::GetParameterDisplay, i, ParameterTextSize, false);
        CheckText(host, EffectOp::GetParameterLabel, i, ParameterTextSize, false);
    }
    std::set<std::string> names; // some hosts know parameters by nothing else
    for (const Parameter& parameter : host.GetParameters())
        Expect(names.insert(parameter.name).second, "two parameters are called " + parameter.name);
    return "";
}

std::string CheckPins(Vst2Host& host)
{
    auto check = [&](EffectOp op, int count) {
        // Goes one beyond the last pin, which must be refused. With two inputs, 0 and 1 have to be
        // answered and 2 not.
        for (int i = 0; i <= count; i++) {
            PinProperties pin = {};
            pin.reserved[0] = 1; // the records of some hosts end before
            bool answered = host.Call(op, i, 0, &pin);
            Expect(pin.reserved[0] == 1, "a pin writes too far");
            Expect(answered == (i < count), "pin " + std::to_string(i) + " is answered wrongly");
            Expect(!answered || (pin.label[0] && std::memchr(pin.label, 0, sizeof pin.label)),
                   "a pin has no label");
        }
    };
    check(EffectOp::GetInputProperties, host.GetEffect()->inputCount);
    check(EffectOp::GetOutputProperties, host.GetEffect()->outputCount);
    return "";
}

std::string CheckArrangements(Vst2Host& host)
{
    for (int inputs : {0, 1, 2, 4, 6, 8, 100})
        for (int outputs : {0, 1, 2, 6, 8, 100}) {
            Arrangement input = {inputs == 1 ? Mono : Stereo, inputs, {}};
            Arrangement output = {outputs == 1 ? Mono : Stereo, outputs, {}};
            // The input record travels as a number in value, the output record in data. The answer
            // is left open, but whatever it is, the plug-in must still play four blocks of 256
            // frames with its own channels.
            host.Call(EffectOp::SetSpeakerArrangement, 0, (intptr_t)&input, &output);
            Player(host, 48000, 256).PlayNoise(1024);
        }
    // The same call with no records at all.
    host.Call(EffectOp::SetSpeakerArrangement);
    void *input = nullptr, *output = nullptr;
    host.Call(EffectOp::GetSpeakerArrangement, 0, (intptr_t)&input, &output);
    return "";
}

std::string CheckOddCalls(Vst2Host& host)
{
    Effect* effect = host.GetEffect();
    // One below the first index, one beyond the last and the largest there is. The values returned
    // don't matter.
    for (int index : {-1, effect->parameterCount, 0x7FFFFFFF}) {
        char text[256] = {};
        effect->setParameter(effect, index, 0.5f);
        effect->getParameter(effect, index);
        host.Call(EffectOp::GetParameterName, index, 0, text);
        host.Call(EffectOp::GetParameterDisplay, index, 0, text);
    }
    effect->processReplacing(effect, nullptr, nullptr, 0);
    Player player(host, 48000, 256);
    // One null pointer for each input, while the outputs are real buffers.
    std::vector<float*> none(effect->inputCount), outputs;
    for (auto& output : player.outputs)
        outputs.push_back(output.data());
    effect->processReplacing(effect, none.data(), outputs.data(), 256); // nothing is connected
    // Ordinary blocks afterwards show that the odd ones left no NaN or other damage in the sound.
    player.PlayNoise(1024);
    for (int i = 0; i < 3; i++)
        host.Call(EffectOp::SetMains, 0, i % 2);
    return "";
}

} // namespace

void RunVst2Checks(Report& report, const std::string& plugin)
{
    report.Check("Both entries, and no call before the host has the effect",
                 [&] { return CheckEntries(plugin); });
    report.Check("Unloading with open plug-ins", [&] { return CheckUnloading(plugin); });
    // These checks share one signature, so a new one needs just a line here.
    const struct {
        const char* name;
        std::string (*run)(Vst2Host&);
    } checks[] = {
        {"The effect's record and its answers", CheckRecord},
        {"Texts fit the room that hosts give", CheckTexts},
        {"Pins", CheckPins},
        {"Speaker arrangements", CheckArrangements},
        {"Calls out of range", CheckOddCalls},
    };
    for (const auto& check : checks)
        report.Check(check.name, [&] {
            // Made inside the check, so a plug-in that refuses to load is reported as a failure of
            // that check.
            Vst2Host host(plugin);
            return check.run(host);
        });
}
