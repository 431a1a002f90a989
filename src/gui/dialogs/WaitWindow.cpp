/*
 * Runs a job in a worker thread while a modal window polls for its end. The window closes with OK
 * once the thread has finished; with another result the worker is stopped on leaving. A failure of
 * the job is kept in the worker and thrown again in the caller's thread.
 */
#include "gui/dialogs/WaitWindow.h"

#include "core/Format.h"
#include "core/Thread.h"
#include "gui/dialogs/MessageDialogWindow.h"

#include <exception>

namespace {

class Worker : public OxThread {
public:
    explicit Worker(const std::function<void()>& job) : job(job) { Start(); }
    // Stops the thread while error and job, which Run uses, still exist.
    ~Worker() override { Stop(); }

    std::exception_ptr error;

private:
    int Run() override
    {
        try {
            job();
        } catch (...) { // a failure that is lost would pass for success
            error = std::current_exception();
        }
        return 0;
    }

    const std::function<void()>& job;
};

class WaitWindow : public OxMessageDialogWindow {
public:
    WaitWindow(OxControl* owner, const OxString& text, Worker& worker)
        : OxMessageDialogWindow(owner, OxTranslate("Wait please..."), OxContentDataRef::FromText(text),
                                OxStdBitmap::Notice,
                                {{OxContentDataRef::FromTextAndIcon(OxTranslate("Cancel"), OxStdIcon::Cancel),
                                  OxModalValue::Cancel}}),
          worker(worker)
    {
        SetTimer(50);
    }
    void OnTimer() override
    {
        // A wait of zero only looks whether the thread has ended, so the window keeps responding.
        if (worker.WaitFor(0))
            EndModal(OxModalValue::OK);
    }

private:
    Worker& worker;
};

} // namespace

bool OxWaitFor(OxControl* owner, const OxString& text, const std::function<void()>& job)
{
    Worker worker(job);
    if (WaitWindow(owner, text, worker).RunModal() != OxModalValue::OK)
        return false;
    // OK comes only after the thread has ended, so error is no longer being written here.
    if (worker.error)
        std::rethrow_exception(worker.error);
    return true;
}
