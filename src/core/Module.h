#pragma once

#include "core/ResourceArchive.h"
#include "core/StringList.h"

class OxDynamicLibrary;
class OxModule;

// What modules hand to each other's services.
struct OxServiceArguments {
    intptr_t code = 0;
    void* value = nullptr; // an object, or a text of 8-bit characters
};

// The loaded library: its names, folders, resources, and the services it offers to other modules built on the
// same class library. There is one at a time; see Library.h. The product derives its own.
class OxModule : public OxObject {
public:
    using ServiceHandler = int (*)(OxModule& module, OxServiceArguments& arguments);

    ~OxModule() override;

    virtual void DLLLoaded(OxDynamicLibrary& library); // introduces this module to a library it has loaded
    virtual void Initialize();
    virtual void RegisterAllPlugins(const OxString&) {}

    OxString GetFilePath() const { return filePath; }
    OxString GetFullName() const { return fullName; }
    OxResourceArchive& GetResources() { return resources; }

    // Folders are created when they are asked for.
    OxString GetDataPath(const OxString& name) const;
    OxString GetModuleDataPath() const { return GetDataPath(fullName); }
    OxString GetGlobalDataPath() const;
    OxString LoadDocumentation(const OxString& name); // empty when there is none
    OxStringList documentationFragments; // names of texts that the manual has behind its controls

    void AddService(const char* name, ServiceHandler handler);
    int CallService(const OxString& name, OxServiceArguments& arguments); // -1 when there is no such service

protected:
    OxString fullName;                  // "Maker Product"
    OxString documentationName = "Doc"; // folder of the help texts

private:
    struct Service {
        const char* name;
        ServiceHandler handler;
    };

    OxString filePath;
    OxResourceArchive resources;
    Service services[64];
    int serviceCount = 0;
};
