/*
 * Sets the module factory in a static initializer, so it is in place before Work initializes the
 * library.
 */
#include "core/Library.h"
#include "core/Thread.h"

namespace {

class GuestModule : public OxModule {
public:
    void Initialize() override
    {
        fullName = "Guest";
        OxModule::Initialize();
        // Returns twice the code it is called with: 21 gives 42.
        AddService("Double",
                   [](OxModule&, OxServiceArguments& arguments) { return (int)arguments.code * 2; });
    }
};

struct Sleeper : OxThread {
    // Stops the thread while the object is still a Sleeper, since Run is its override.
    ~Sleeper() override { Stop(); }
    int Run() override
    {
        while (!IsStopRequested())
            WaitForWakeUp(10000);
        return 0;
    }
} sleeper;

[[maybe_unused]] const bool created =
    (OxCreateProductModule = []() -> OxModule* { return new GuestModule; }, true);

} // namespace

// Leaves a module and a running thread behind, for the unloading to end.
extern "C" __attribute__((visibility("default"))) void Work()
{
    OxLibraryInitializeOnce();
    sleeper.Start();
    auto* shortLived = new OxThread;
    shortLived->SetAutoDelete(true);
    shortLived->Start();
}
