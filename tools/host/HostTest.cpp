/*
 * Checks the host's own parts without a real plug-in. Echo stands in for one where rendering and
 * the messages about values are tested; the other tests cover reading files, converting texts and
 * the window, which needs the virtual display.
 */
#include "host/Files.h"
#include "host/HostWindow.h"
#include "host/Render.h"
#include "host/Vst3Objects.h"
#include "support/VirtualDisplay.h"

#include <gtest/gtest.h>

namespace {

// Repeats what it gets a second later, and has one parameter with two names.
class Echo : public Host {
public:
    Echo()
    {
        parameters.emplace_back();
        parameters[0].name = "Type";
        inputCount = outputCount = 1;
    }
    std::string GetFormat() const override { return ""; }
    void SetUp(double, int, bool) override {}
    void Process(float** inputs, float** outputs, int frames, std::span<const MidiMessage>) override
    {
        for (int i = 0; i < frames; i++) {
            past.push_back(inputs[0][i]);
            // The sample of 1000 frames ago, once there are that many: the frame with index 1000
            // is the first that gets one, past[0]. At 1000 Hz that is a second.
            outputs[0][i] = past.size() > 1000 ? past[past.size() - 1001] : 0;
        }
    }
    // Unlike the echo's second, this is what Render cuts off at the start.
    int GetLatency() override { return 10; }
    double GetValue(uint32_t) override { return 0; }
    void SetValue(uint32_t, double) override {}
    void ApplyValues() override {}
    std::string GetText(uint32_t, double value) override { return value < 0.5 ? "Low" : "High"; }
    // Reads no text at all, so that ParseValue has to list the names.
    std::optional<double> ParseText(uint32_t, const std::string&) override { return {}; }
    std::vector<uint8_t> SaveState() override { return {}; }
    void LoadState(const std::vector<uint8_t>&) override {}
    EditorSize GetEditorSize() override { return {}; }
    bool OpenEditor(uintptr_t, EventLoop&) override { return false; }
    void ResizeEditor(EditorSize) override {}
    void CloseEditor() override {}

private:
    std::vector<float> past;
};

// Gives the message of the exception, or an empty text if there was none, so that a missing
// exception fails the comparison.
template <class Action>
std::string GetError(Action action)
{
    try {
        action();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "";
}

} // namespace

TEST(Host, RendersTheTail)
{
    Echo host;
    Sound result = Render(host, {1000, 24, false, {{1, 0.5f}}}, 64);
    // The two frames come back at 1000 and 1001, so the sound ends at 1002, less the 10 of
    // latency. The echo begins within the pause of 1000 frames that Render waits beyond frame 12.
    ASSERT_EQ(result.GetFrameCount(), 1002 - 10);
    EXPECT_EQ(result.channels[0].back(), 0.5f);
}

TEST(Host, TellsWhichValuesWouldDo)
{
    Echo host;
    EXPECT_EQ(GetError([&] { ParseValue(host, host.GetParameters()[0], "Lo"); }),
              "\"Lo\" is no value of Type. It has these: Low, High");
}

TEST(Host, ReadsNoFolders)
{
    EXPECT_EQ(GetError([] { ReadFile("/tmp"); }), "/tmp is a folder, not a file.");
}

TEST(Host, ConvertsTexts)
{
    // Characters of two, two, three and four bytes would each go wrong differently; the last one
    // takes a surrogate pair in UTF-16.
    std::string text = "90\xC2\xB0 \xE2\x82\xAC \xF0\x9F\x98\x80";
    EXPECT_EQ(FromUTF8(text), u"90\u00B0 \u20AC \U0001F600");
    EXPECT_EQ(ToUTF8(FromUTF8(text).c_str()), text);
}

TEST(Host, HearsWhatTheUserDidWhileItResizedItsWindow)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    EventLoop loop;
    HostWindow window(loop, "Host");
    window.Show(300, 200);
    loop.Serve(100);
    user.AskToClose(window.GetId());
    // The flush in here may already move the close message into Xlib's queue. The descriptor is
    // then no longer readable, and only a look at the queue finds the message.
    window.Resize(300, 200);
    loop.Serve(100);
    EXPECT_TRUE(window.IsClosed());
}
