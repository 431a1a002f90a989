#pragma once

#include "core/String.h"

// Entities of markup: &amp; &lt; &gt; &apos; &quot; and &#10;. Others stay as they are written.
namespace OxXMLEscaper {

OxString Escape(const OxString& text);
OxString Unescape(const OxString& text);

} // namespace OxXMLEscaper
