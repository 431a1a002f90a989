/*
 * Walks through the packs and packets of a stream and appends the payloads of one audio stream,
 * passing over other packets by their length. It stops without an error at the end code, at the
 * end of the stream or where no start code follows, and keeps what it has gathered.
 */
#include "dsp/audiofiles/MPEGProgramStream.h"

#include "dsp/audiofiles/FileContents.h"

using namespace FileContents;

namespace {
enum StartCode { ProgramEnd = 0xB9, PackHeader = 0xBA, AudioStream = 0xC0 };

// False when the stream ends before.
bool SkipPackHeader(OxStream& stream)
{
    uint8_t header[8]; // all of it in MPEG-1
    if (stream.Read(header, 8) != 8)
        return false;
    // The top bits 01 mark MPEG-2, whose header has two more bytes and up to seven of stuffing.
    if ((header[0] & 0xC0) != 0x40)
        return true;
    uint8_t rest[2];
    if (stream.Read(rest, 2) != 2)
        return false;
    stream.Seek(rest[1] & 7, OxStream::FromCurrent); // stuffing
    return true;
}

// Where the payload of a packet begins.
int FindPayload(const uint8_t* packet, int length)
{
    if (length >= 3 && (packet[0] & 0xC0) == 0x80)
        return 3 + packet[2];
    // In MPEG-1 come stuffing, an optional buffer size of two bytes and the time stamps. FF FF 40
    // 20 21 gives i = 4 and a payload at 9.
    int i = 0;
    while (i < length && packet[i] == 0xFF)
        i++;
    if (i < length && (packet[i] & 0xC0) == 0x40)
        i += 2;
    if (i >= length)
        return length;
    int stamps = packet[i] & 0xF0; // of presentation and decoding
    return i + (stamps == 0x20 ? 5 : stamps == 0x30 ? 10 : 1);
}
} // namespace

void ReadProgramStreamAudio(OxStream& stream, OxMemoryStream& audio)
{
    uint8_t code[4];
    while (stream.Read(code, 4) == 4 && code[0] == 0 && code[1] == 0 && code[2] == 1) {
        if (code[3] == ProgramEnd)
            return;
        if (code[3] == PackHeader) {
            if (!SkipPackHeader(stream))
                return;
            continue;
        }
        // Holds the longest packet that a 16-bit length can name.
        uint8_t packet[0xFFFF];
        if (stream.Read(packet, 2) != 2)
            return;
        int length = (int)GetBig16(packet);
        if (code[3] != AudioStream) {
            stream.Seek(length, OxStream::FromCurrent);
            continue;
        }
        length = stream.Read(packet, length);
        int payload = FindPayload(packet, length);
        audio.Write(packet + payload, length - payload);
    }
}
