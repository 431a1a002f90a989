#pragma once

#include "core/MemoryStream.h"
#include "platform/Clipboard.h"

// The system's clipboard, for the GUI thread. Failures throw.
class OxClipboard {
public:
    static constexpr int Text = platform::ClipboardText; // UTF-8; others come from OxRegisterClipboardFormat

    static void PutData(int format, const OxByteBufferRef& data); // nothing when it is empty
    static void PutText(const OxString& text);
    static void PutStream(int format, OxMemoryStream& stream);
    static void GetData(int format, OxByteBufferRef& data);
    static OxString GetText();
    static void GetStream(int format, OxMemoryStream& stream);
};

int OxRegisterClipboardFormat(const OxString& name); // the same number for the same name
