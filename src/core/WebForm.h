#pragma once

#include "core/Stream.h"

class OxXMLItem;

// Sends a message to the maker's server. Returns when the server has accepted it; its complaint is thrown.
// `address` is the server's host with the path of the form, `checkText` enters the hash that the server
// verifies.
void OxSendWebForm(const OxString& address, const OxString& subject, const OxString& checkText,
                   const OxString& text, const OxString& email, const OxString& attachmentName = OxString(),
                   const OxString& attachment = OxString(), bool isHexadecimal = false);

// What the server knows this program by: the check text of its forms.
OxString OxComputeFormCheckValue();

// A note from the contact window, which must not be empty.
void OxSendNote(const OxString& address, const OxString& subject, const OxString& checkText,
                const OxString& note, const OxString& email);

// What a user tells about a preset; any of it may be empty.
struct OxPresetNote {
    OxString name, email, website, notes;

    OxString GetText() const;
};

void OxSendPreset(const OxPresetNote& note, OxStream& preset, const OxString& address,
                  const OxString& subject, const OxString& checkText, const OxString& attachmentName);
void OxSendPreset(const OxPresetNote& note, const OxXMLItem& preset, const OxString& address,
                  const OxString& subject, const OxString& checkText, const OxString& attachmentName);
