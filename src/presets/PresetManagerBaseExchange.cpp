/*
 * Exchanges presets with a server page in two steps, in a thread of its own when StartExchange is
 * used. First the server's presets are received, those from earlier exchanges are dropped, and the
 * rest is merged into the file and saved. Then a copy of the tree is reduced to the user's own
 * unshared presets and sent, after which these are marked in the file. The ExchangeIndex attribute
 * carries the state: on the root it is the first index that counts as new, on a preset it means
 * that it is shared already.
 */
#include "core/DateTime.h"
#include "core/Format.h"
#include "core/HTTPStream.h"
#include "core/NameHashTable.h"
#include "core/Thread.h"
#include "presets/PresetManagerBase.h"

#include <algorithm>

namespace {

constexpr char NoServer[] = "Could not access the preset exchange server.";

// The server's page, which answers forms.
class ExchangePage {
public:
    ExchangePage(const OxString& address, const OxString& managerName) : managerName(managerName)
    {
        OxHTTPStream::SplitURL(address, host, path, port);
    }

    void Open(OxHTTPStream& connection, const char* command, const OxString& data = OxString()) const
    {
        OxHTTPStream::Fields fields;
        fields.Add(new OxAttribute{"id", managerName});
        fields.Add(new OxAttribute{"cmd", command});
        if (!data.IsEmpty())
            fields.Add(new OxAttribute{"data", data});
        connection.OpenPost(host, path, &fields, port);
    }

private:
    OxString managerName, host, path;
    uint16_t port;
};

bool IsPreset(const OxXMLItem& item)
{
    return item.GetName().EqualsNoCase("preset");
}

// Leaves the document empty when there is no proper answer.
void Receive(const ExchangePage& page, OxXMLItem& received)
{
    try {
        OxHTTPStream connection;
        page.Open(connection, "receive");
        connection.Request();
        OxMemoryStream document;
        // The answer is compressed XML written as hex digits. Without the seek, loading would
        // start behind what has just been written.
        document.WriteFromHex(connection.ReadAllAsText(false).GetTrimmed());
        document.Seek(0, OxStream::FromStart);
        received.LoadCompressed(document);
    } catch (const OxException&) {
        // A failure in the middle of loading may leave a part of the tree, which must not pass for
        // an answer.
        received.Clear();
    }
}

// Removes the presets that are known from earlier exchanges. False when one has no name.
bool RemoveOldPresets(OxXMLItem& received, int64_t firstIndex, int64_t& highestIndex)
{
    for (OxXMLTreeIterator i(received); OxXMLItem* item = i.Next();) {
        if (!IsPreset(*item))
            continue;
        if (!item->HasAttribute("name"))
            return false;
        // With 12 as the first index, presets of 11, 12 and 14 leave the last two, and the highest
        // is 14. Those removed count for the highest as well. The limit leaves room for the caller
        // to add 1 within 32 bits. A preset without an index counts as -1.
        int64_t index = item->GetAttribute("ExchangeIndex", "-1").ToInt64();
        highestIndex = std::max(highestIndex, std::min<int64_t>(index, INT32_MAX - 1));
        if (index < firstIndex)
            i.RemoveCurrent();
    }
    return true;
}

// Presets that were compressed by earlier versions have their mark inside. Damaged ones aren't for others.
bool IsShared(OxXMLItem& preset)
{
    return preset.HasAttribute("ExchangeIndex") || OxGuard(true, [&] {
               OxXMLItem settings;
               ExpandPresetElement(preset, settings);
               return settings.HasAttribute("ExchangeIndex");
           });
}

// Leaves what the user has made and named and not shared yet; the number of presets.
int RemoveSharedPresets(OxXMLItem& upload)
{
    int count = 0;
    for (OxXMLTreeIterator i(upload); OxXMLItem* item = i.Next();) {
        if (!IsPreset(*item))
            continue;
        if (!IsShared(*item)) {
            OxString name = item->GetRequiredAttribute("name");
            // A name with "preset" anywhere in it, such as "My Preset 3", doesn't count as given
            // by the user, so that preset isn't sent.
            if (!name.IsEmpty() && name.FindNoCase("preset") < 0) {
                count++;
                continue;
            }
        }
        i.RemoveCurrent();
    }
    for (OxXMLTreeIterator i(upload); OxXMLItem* item = i.Next();)
        if (item->GetName().EqualsNoCase("Directory") && item->GetAttributes().IsEmpty() &&
            item->GetChildren().IsEmpty())
            i.RemoveCurrent();
    return count;
}

void MarkShared(OxXMLItem& root, const OxXMLItem& upload)
{
    // The tree has been loaded again since the upload was copied from it, so presets are matched
    // by name. A preset renamed meanwhile stays unmarked and is sent again next time; others of a
    // sent name are marked in whatever folder they lie.
    OxPresetList presets, sent;
    CollectPresetElements(root, presets);
    CollectPresetElements(upload, sent);
    OxNameHashTable<OxString> names;
    for (const OxXMLItem* preset : sent)
        names.Add(preset->GetAttribute("name"));
    for (OxXMLItem* preset : presets)
        if (!preset->HasAttribute("ExchangeIndex") && names.Find(preset->GetAttribute("name")))
            preset->SetAttribute("ExchangeIndex", "0");
}

void Send(const ExchangePage& page, const OxXMLItem& upload)
{
    OxMemoryStream document;
    upload.SaveCompressed(document);
    OxHTTPStream connection;
    page.Open(connection, "send", document.ReadAllAsHex(true));
    // A refusal and a failed request end in the same message; the server's own answer isn't passed
    // on.
    try {
        connection.Request();
        OxString answer = connection.ReadLineString().GetTrimmed();
        if (!answer.EqualsNoCase("OK"))
            throw OxException(answer);
    } catch (const OxException&) {
        OxThrow(OxException::General, NoServer);
    }
}

} // namespace

bool OxPresetManagerBase::IsExchangeDue(const OxXMLItem& root) const
{
    if (exchangeAddress.IsEmpty())
        return false;
    try {
        OxDateTime last = OxDateTime::Parse(root.GetAttribute("LastOnlineExchange"));
        // A negative age means that the clock was set back since. It counts as due, or the next
        // exchange could be put off for as long as the clock was ahead. An interval of 7 days is
        // 604800 seconds.
        int64_t age = OxDateTime::Now().ToSeconds() - last.ToSeconds();
        return age < 0 || age > exchangeInterval * 86400ll;
    } catch (const OxException&) { // missing or damaged
        return true;
    }
}

class OxPresetManagerBase::Exchange : public OxThread {
public:
    // The address is copied in the starting thread, so a later change to the manager's doesn't
    // reach a running exchange.
    explicit Exchange(const OxPresetManagerBase& presets) : presets(presets), address(presets.exchangeAddress)
    {
        Start();
    }
    // Stopped here, while the members that Run uses still exist. The manager declares its exchange
    // last, so this happens before its other members are destroyed.
    ~Exchange() override { Stop(); }

private:
    int Run() override { return presets.OnlinePresetExchange(address); }

    const OxPresetManagerBase& presets;
    const OxString address;
};

void OxPresetManagerBase::StartExchange()
{
    // An exchange that is still running is left to finish, and the call does nothing.
    if (!exchange || exchange->WaitFor(0))
        exchange.Set(new Exchange(*this));
}

// The document is read anew after each answer, since the user works with it meanwhile. A damaged one goes on
// with what is readable; saving keeps the rest.
int OxPresetManagerBase::OnlinePresetExchange(const OxString& address) const
{
    ExchangePage page(address, identifier);
    OxXMLItem received;
    Receive(page, received);
    if (OxThread::IsCurrentToStop())
        return 0;

    OxPresetDocument document = GetDocument();
    OxXMLItem& root = document.GetRoot();
    OxGuard([&] { document.Load(); });
    // Set after loading, which fills the root anew, and even without an answer, so that a server
    // out of reach isn't tried again before the interval has passed.
    root.SetAttribute("LastOnlineExchange", OxDateTime::Now().ToString());
    int64_t highestIndex = 0;
    int count = 0;
    bool isAnswer = !received.GetAttributes().IsEmpty() || !received.GetChildren().IsEmpty();
    bool isGood = isAnswer &&
                  RemoveOldPresets(received, root.GetAttribute("ExchangeIndex", "0").ToInt64(), highestIndex);
    // The new presets get the highest index plus 1, which is also where the next exchange starts:
    // after 14, both are 15.
    if (isGood) {
        count = OxMergePresets(root, received, highestIndex + 1);
        root.SetAttribute("ExchangeIndex", highestIndex + 1);
    }
    document.Save(false); // before the server may refuse what is sent
    if (!isAnswer)
        OxThrow(OxException::General, NoServer);

    // The presets merged above carry an index by now, so they are dropped from the copy and don't
    // go back to the server.
    OxXMLItem upload;
    upload.CopyFrom(root);
    if (!isGood || RemoveSharedPresets(upload) == 0)
        return count;
    Send(page, upload);
    OxGuard([&] { document.Load(); });
    MarkShared(root, upload);
    document.Save(false);
    return count;
}
