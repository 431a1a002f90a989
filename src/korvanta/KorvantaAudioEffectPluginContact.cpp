/*
 * Connects the user with the maker: a note, a preset or a mail to the support. ShowContactForm and
 * SubmitPreset share one path: FindPage yields the address or ends the matter with a message, then
 * RunUntilSent shows the form and sends what it holds. MailSupport leaves the writing to the mail
 * client of the system instead.
 */
#include "core/File.h"
#include "core/HTTPStream.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/dialogs/NoteWindow.h"
#include "gui/dialogs/WaitWindow.h"
#include "hosts/Product.h"
#include "korvanta/KorvantaAudioEffectPlugin.h"
#include "presets/PresetSubmission.h"

namespace {
constexpr char NotePage[] = "/submitnoteprog.php";

// The result is that of the wait; RunUntilSent takes false as not sent and shows the form again.
bool Send(OxControl& window, const std::function<void()>& job)
{
    return OxWaitFor(&window, OxTranslate("Sending"), job);
}

// After a failure, or when he has cancelled it, the user finds again what he has written.
template <class Send>
void RunUntilSent(OxControl& form, OxControl& window, Send send, const char* success)
{
    bool isSent = false;
    // An exception in send leaves isSent false, as a cancelled wait does, so the loop returns to
    // the same form. Closing the form with anything but OK ends it without a message.
    while (!isSent && form.RunModal(&window) == OxModalValue::OK)
        OxReportErrors(&window, [&] { isSent = send(); });
    if (isSent)
        OxShowInformation(OxTranslate(success), &window);
}
} // namespace

OxString OxKorvantaAudioEffectPlugin::FindPage(const OxString& page, OxControl& window)
{
    OxString address = GetServerAddress(page);
    if (address.IsEmpty())
        OxShowInformation(OxTranslate("No server of Korvanta is known, so there is nothing to connect to."),
                          &window);
    OxString host, path;
    uint16_t port;
    // The parts are dropped; splitting merely tests the address, so a malformed one is reported
    // here and callers see it as empty.
    return OxReportErrors(&window, [&] { OxHTTPStream::SplitURL(address, host, path, port); }) ? address
                                                                                               : OxString();
}

void OxKorvantaAudioEffectPlugin::ShowContactForm(OxControl& window)
{
    OxString address = FindPage(NotePage, window);
    if (address.IsEmpty())
        return;
    OxNoteWindow form(
        &window, "note",
        OxTranslate("You can use this form to contact Korvanta directly. You can present your notes, "
                    "opinions, ideas, bugs or just anything you want our people to know. This way we would "
                    "like to improve our software as much as possible!"));
    auto send = [&] {
        // The texts are copied from the form before the wait starts, so the job doesn't touch the
        // controls.
        return Send(window, [&, note = form.GetNote(), email = form.GetEmail()] {
            OxSendNote(address, "ZARVEX (PROG)", OxComputeFormCheckValue(), note, email);
        });
    };
    RunUntilSent(form, window, send, "Your note has successfully been posted.");
}

void OxKorvantaAudioEffectPlugin::MailSupport(OxControl& window)
{
    OxString address = GetSupportMail();
    if (address.IsEmpty()) {
        OxShowInformation(OxTranslate("No mail address of Korvanta is known."), &window);
        return;
    }
    try {
        OxFile::ExecuteMail(address, Product.name);
        // Leaves on success; the message at the end is reached just after an exception.
        return;
    } catch (const OxException&) {
    }
    OxShowInformation(
        OxTranslate("Could not open your mail client. There is probably none configured in your system."),
        &window);
}

void OxKorvantaAudioEffectPlugin::SubmitPreset(OxControl& window)
{
    OxString address = FindPage(NotePage, window);
    if (address.IsEmpty())
        return;
    OxNoteWindowWithAttachement form("SendPreset");
    auto send = [&] {
        OxXMLItem settings;
        // Saved anew at each attempt, so what is sent are the settings at the moment of OK.
        StoreSettings({true, settings});
        return Send(window, [&, note = form.GetNote()] { OxSubmitPreset(settings, note, address); });
    };
    RunUntilSent(form, window, send, "Your preset has successfully been submitted.");
}
