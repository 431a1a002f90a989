#include "core/DateTime.h"
#include "core/Format.h"
#include "core/HTTPStream.h"
#include "presets/PresetManagerBase.h"
#include "presets/PresetUI.h"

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

class Progress {
public:
    explicit Progress(OxControl* owner)
        : window(OxGetPresetUI().ShowProgress(
              OxTranslate("Searching for internet connection for online preset exchange"), 5, owner))
    {
    }
    void SetText(const char* text)
    {
        if (window)
            window->SetText(OxTranslate(text));
    }
    void Advance()
    {
        if (window)
            window->Advance();
    }

private:
    OxOwnedPointer<OxPresetProgress> window;
};

bool IsPreset(const OxXMLItem& item)
{
    return item.GetName().EqualsNoCase("preset");
}

// Leaves the document empty when there is no proper answer.
void Receive(const ExchangePage& page, OxXMLItem& received, Progress& progress)
{
    try {
        OxHTTPStream connection;
        page.Open(connection, "receive");
        progress.Advance();
        progress.SetText("Performing online preset exchange");
        connection.Request();
        OxMemoryStream document;
        document.WriteFromHex(connection.ReadAllAsText(false).GetTrimmed());
        document.Seek(0, OxStream::FromStart);
        received.LoadCompressed(document);
    } catch (const OxException&) {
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
        int64_t index = item->GetAttribute("ExchangeIndex", "-1").ToInt64();
        highestIndex = std::max(highestIndex, std::min<int64_t>(index, INT32_MAX - 1));
        if (index < firstIndex)
            i.RemoveCurrent();
    }
    return true;
}

// Leaves what the user has made and named and not shared yet; the number of presets.
int RemoveSharedPresets(OxXMLItem& upload)
{
    int count = 0;
    for (OxXMLTreeIterator i(upload); OxXMLItem* item = i.Next();) {
        if (!IsPreset(*item))
            continue;
        if (!item->HasAttribute("ExchangeIndex")) {
            OxString name = item->GetRequiredAttribute("name");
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

void Send(const ExchangePage& page, const OxXMLItem& upload)
{
    OxMemoryStream document;
    upload.SaveCompressed(document);
    OxHTTPStream connection;
    page.Open(connection, "send", document.ReadAllAsHex(true));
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
        int64_t age = OxDateTime::Now().ToSeconds() - last.ToSeconds();
        return age < 0 || age > exchangeInterval * 86400ll;
    } catch (const OxException&) { // missing or damaged
        return true;
    }
}

// The file changes only at the end, so that a failure lets the next exchange start from the same state.
int OxPresetManagerBase::OnlinePresetExchange(const OxString& address, OxControl* parent)
{
    OxPresetDocument document = GetDocument();
    try {
        document.Load();
    } catch (const OxException&) { // go on with what is readable; saving keeps the rest
    }
    OxXMLItem& root = document.GetRoot();
    root.SetAttribute("LastOnlineExchange", OxDateTime::Now().ToString());

    Progress progress(parent);
    ExchangePage page(address, identifier);
    OxXMLItem received;
    Receive(page, received, progress);
    if (received.GetAttributes().IsEmpty() && received.GetChildren().IsEmpty()) {
        document.Save(false); // the next attempt is due after the usual interval
        OxThrow(OxException::General, NoServer);
    }
    progress.Advance();

    int64_t highestIndex = 0;
    if (!RemoveOldPresets(received, root.GetAttribute("ExchangeIndex", "0").ToInt64(), highestIndex))
        return 0;
    int count = OxMergePresets(root, received, highestIndex + 1);
    progress.Advance();

    OxXMLItem upload;
    upload.CopyFrom(root);
    int uploadCount = RemoveSharedPresets(upload);
    progress.Advance();
    if (uploadCount > 0) {
        SetPresetExchangeIndex(root, false, "0");
        Send(page, upload);
    }
    progress.Advance();
    root.SetAttribute("ExchangeIndex", highestIndex + 1);
    document.Save(false);
    progress.Advance();
    return count;
}
