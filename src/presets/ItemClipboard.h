#pragma once

#include "core/Clipboard.h"
#include "core/Format.h"
#include "core/StdFileStream.h"
#include "core/StoreContext.h"

// Moves the settings of one object through the clipboard and through files. The object has an operation
// Store(OxStoreContext&), which may fail halfway. Callers hold the lock that guards it.
class OxItemClipboard {
public:
    explicit OxItemClipboard(const OxString& typeName) : typeName(typeName) {} // "EqBand"

    template <class T>
    void Copy(T& item)
    {
        OxStoreContext context(typeName);
        item.Store(context);
        OxXMLItem::SaveToClipboard(GetFormat(), context.GetRoot());
    }

    template <class T>
    void Paste(T& item) // throws when there is nothing of this type
    {
        OxStoreContext context;
        OxXMLItem::LoadFromClipboard(GetFormat(), context.GetRoot());
        item.Store(context);
    }

    template <class T>
    void SaveToFile(T& item, const OxString& path) const
    {
        try {
            OxStoreContext context(typeName);
            item.Store(context);
            context.SaveCompressedToFile(path);
        } catch (const OxException&) {
            OxThrow(OxException::General, "Error saving file \"{0}\".", path);
        }
    }

    template <class T>
    void LoadFromFile(T& item, const OxString& path) const
    {
        try {
            OxStoreContext context;
            OxStdFileStream file(path, OxStdFileStream::ForReading);
            context.GetRoot().LoadCompressed(file);
            item.Store(context);
        } catch (const OxException&) {
            OxThrow(OxException::General, "Error loading file \"{0}\".", path);
        }
    }

private:
    int GetFormat()
    {
        if (!format)
            format = OxRegisterClipboardFormat(typeName);
        return format;
    }

    OxString typeName;
    int format = 0; // registered when it is first used
};
