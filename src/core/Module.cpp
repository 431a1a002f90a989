/*
 * Represents the loaded library towards its own code and towards other modules. Initialize finds
 * the library's file and derives from its path the default name and the package of resources, so
 * it has to run before these are used. Help texts come from files or, failing that, from the
 * resources. Other modules are introduced through an exported function and call services by name.
 */
#include "core/Module.h"

#include "core/DynamicLibrary.h"
#include "core/File.h"
#include "core/Library.h"
#include "core/Lock.h"
#include "core/StdFileStream.h"
#include "core/Translations.h"
#include "platform/DynamicLibrary.h"

namespace {

// A folder of the user, which is made when it is missing.
OxString GetUserFolder(const OxString& name)
{
    OxString path;
    OxGuard([&] {
        path = OxFile::CombinePath(OxFile::GetSystemPath(OxFile::UserData), name);
        OxFile::CreatePath(path);
    });
    return path;
}

OxString ReadText(OxStream& source)
{
    OxMemoryStream text;
    source.CopyTo(text);
    return OxString::FromUTF8(text.GetBuffer().GetChars(), (int)text.GetSize());
}

} // namespace

OxModule::~OxModule()
{
    // The body of a destructor runs before the members are destroyed, so the translations are
    // reset while the resources still exist.
    OxInstallTranslations(nullptr);
}

void OxModule::DLLLoaded(OxDynamicLibrary& library)
{
    OxGuard([&] {
        using Initializer = OxModule* (*)(const OxLibraryHost*);
        auto initialize = (Initializer)library.GetFunction("OxLibraryDLLInitialize");
        // A library that doesn't export this function is left without a module.
        if (!initialize)
            return;
        // The host structure lives only until the initializer returns, so the other side has to
        // copy the fields it wants to keep.
        OxLibraryHost host = {&OxGetMemoryFunctions(), OxGetGlobalLock(), library.GetPath()};
        library.SetModule(initialize(&host));
    });
}

void OxModule::Initialize()
{
    OxGuard([&] {
        filePath = OxFile::NormalizePath(OxString::FromUTF8(platform::GetOwnPath()));
        OxLoadGlobalResources();
        // A name that was set earlier, for example by a derived class, is kept. Otherwise
        // /lib/Abc.so gives /lib/Abc, folder included.
        if (fullName.IsEmpty())
            fullName = OxFile::CombinePath(OxFile::GetDirectory(filePath),
                                           OxFile::GetNameWithoutExtension(filePath));
        OxString package = OxFile::ChangeExtension(filePath, "krf");
        // The package beside the library is a fallback for when nothing has filled the resources
        // yet.
        if (resources.IsEmpty() && OxFile::Exists(package))
            resources.LoadPackageFromFile(package);
    });
}

OxString OxModule::GetDataPath(const OxString& name) const
{
    return GetUserFolder(name);
}

OxString OxModule::GetGlobalDataPath() const
{
    return GetUserFolder("Data");
}

// The user's own texts go before installed ones, and these before those inside the library.
OxString OxModule::LoadDocumentation(const OxString& name)
{
    OxString file = OxFile::CombinePath(documentationName, OxFile::AddExtension(name, "txt"));
    return OxGuard(OxString(), [&] {
        for (const OxString& folder : {GetGlobalDataPath(), OxFile::GetSystemPath(OxFile::Data)}) {
            OxString path = OxFile::CombinePath(folder, file);
            if (!OxFile::Exists(path))
                continue;
            OxStdFileStream text(path, OxStdFileStream::ForReading);
            return ReadText(text);
        }
        // The resource is parsed anew on each call that finds no file. An unknown name gives an
        // empty text.
        OxXMLItem texts;
        texts.LoadFromStream(resources.GetResource("oxhelp").GetContents());
        const OxXMLItem* text = texts.FindSubItemWithAttribute("text", "id", name);
        return text ? text->GetText() : OxString();
    });
}

void OxModule::AddService(const char* name, ServiceHandler handler)
{
    // The name is stored as a pointer and must stay valid as long as the module, as a literal
    // does.
    services[serviceCount++] = {name, handler};
}

int OxModule::CallService(const OxString& name, OxServiceArguments& arguments)
{
    // This name is tested before the table, so a service added under it would not be reached.
    // Among added services with equal names, ignoring case, the first one answers.
    if (name.EqualsNoCase("OxRegisterAllPlugins")) {
        RegisterAllPlugins(arguments.value ? OxString::FromChars((const char*)arguments.value) : OxString());
        return 0;
    }
    for (int i = 0; i < serviceCount; i++)
        if (name.EqualsNoCase(services[i].name))
            return services[i].handler(*this, arguments);
    return -1;
}
