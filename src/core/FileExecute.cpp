#include "core/ByteBuffer.h"
#include "core/File.h"
#include "platform/Process.h"

#include <memory>

namespace {

constexpr char Opener[] = "xdg-open"; // chooses the user's program for a document or an address

bool Start(const OxStringList& command, const OxString& folder, bool wait, int& result)
{
    OxList<OxByteBufferRef> texts;
    auto arguments = std::make_unique<const char*[]>(command.GetCount() + 1); // a null ends them
    for (int i = 0; i < command.GetCount(); i++) {
        texts.Add(command[i].ToUTF8());
        arguments[i] = texts[i].GetChars();
    }
    OxByteBufferRef folderText = folder.ToUTF8();
    return platform::StartProcess(arguments.get(), folder.IsEmpty() ? nullptr : folderText.GetChars(), wait,
                                  result);
}

} // namespace

int OxFile::Execute(const OxString& file, const OxStringList* arguments, const OxString& workingFolder,
                    bool wait)
{
    OxStringList command;
    command.Add(file);
    if (arguments)
        for (const OxString& argument : *arguments)
            command.Add(argument);
    int result = 0;
    if (Start(command, workingFolder, wait, result))
        return result;

    OxStringList opening;
    opening.Add(Opener);
    opening.Add(file);
    if (!Start(opening, workingFolder, wait, result))
        OxThrowSystemError("Could not execute file \"{0}\".", file);
    return wait ? result : 0;
}

void OxFile::ExecuteWWW(const OxString& address)
{
    if (!address.IsEmpty())
        Execute(address.Find("://") < 0 ? "http://" + address : address);
}

void OxFile::ExecuteMail(const OxString& address, const OxString& subject)
{
    OxString link = "mailto:" + address;
    if (!subject.IsEmpty())
        link += "?subject=" + subject;
    Execute(link);
}
