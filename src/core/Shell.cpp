#include "core/Shell.h"

#include "core/ByteBuffer.h"
#include "platform/MessageBox.h"

void OxShowSystemWarning(const OxString& text)
{
    platform::ShowWarning(text.ToUTF8().GetChars());
}
