/*
 * Wraps zlib as a stream that either compresses or decompresses, as chosen in Open. A fixed buffer
 * holds the compressed side: Deflate empties it into the inner stream, and Read refills it from
 * there. Compressing needs Finish after the last write, while Read notices the end of the data by
 * itself.
 */
#include "core/ZLibStream.h"

#include "core/Format.h"

#include <algorithm>
#include <zlib.h>

// The best level tries 4096 earlier places for each match, which takes ten times as long on settings for a
// few percent of their size. So few are enough.
static void LimitEffort(z_stream* state)
{
    // The last argument limits the search to 8 earlier places; the others set the match lengths at
    // which zlib searches less or stops.
    deflateTune(state, 8, 16, 64, 8);
}

void OxZLibStream::ThrowInvalid(int code)
{
    OxThrow(code, "Source compressed stream has invalid content.");
}

void OxZLibStream::Open(OxStream* newInner, bool compress, int quality)
{
    // Must precede the assignments, since it judges the former use by the old compressing flag and
    // state.
    Close();
    compressing = compress;
    ended = false;
    inner = newInner;
    total = 0;
    if (!inner)
        return;
    // The parentheses zero the structure, which makes zlib use its default allocator.
    state = new z_stream();
    // Quality 100 gives level 9, 50 gives 4, and 1 to 10 give 0, which stores without compressing.
    int level = std::clamp((quality - 1) / 10, 0, 9);
    int result = compress ? deflateInit(state, level) : inflateInit(state);
    if (compress && level == 9 && result == Z_OK)
        LimitEffort(state);
    if (result == Z_OK)
        return;
    // Without this, Release would later end a state that was never initialized.
    delete state;
    state = nullptr;
    OxThrow(OxException::CannotOpen,
            compress ? "Could not initialize deflating." : "Could not initialize inflating.");
}

void OxZLibStream::Close()
{
    // Closing without Finish would leave truncated data. The destructor calls Release instead,
    // which doesn't throw.
    if (compressing && state)
        OxThrow(OxException::InvalidData, "ZLIB stream has not been terminated.");
    Release();
}

void OxZLibStream::Release()
{
    if (state)
        compressing ? deflateEnd(state) : inflateEnd(state);
    delete state;
    state = nullptr;
    inner = nullptr;
}

void OxZLibStream::Write(const void* data, int length)
{
    if (length <= 0)
        return;
    if (!compressing || !state)
        ThrowNotImplemented("write to stream");
    state->next_in = (Bytef*)data;
    state->avail_in = length;
    Deflate(Z_NO_FLUSH);
    total += length;
}

void OxZLibStream::Finish()
{
    if (!compressing || !state)
        return;
    state->avail_in = 0;
    Deflate(Z_FINISH);
    // Freeing the state marks the stream as finished: Close accepts it, a second Finish does
    // nothing, and Write refuses more data.
    deflateEnd(state);
    delete state;
    state = nullptr;
}

void OxZLibStream::Deflate(int flush)
{
    // A full buffer means that more output may be pending. If it was filled exactly, the extra
    // round can produce nothing, hence the check before writing.
    do {
        state->next_out = buffer;
        state->avail_out = sizeof buffer;
        deflate(state, flush);
        if (int produced = (int)(sizeof buffer - state->avail_out))
            inner->Write(buffer, produced);
    } while (state->avail_out == 0);
}

// A few kilobytes that claim to be a document of gigabytes.
static bool IsOutOfProportion(const z_stream& state)
{
    // Applies only beyond 16 MiB of output: 20,000,000 bytes are refused when they came from fewer
    // than 100,000.
    return state.total_out > 16 << 20 && state.total_out / 200 > state.total_in;
}

int OxZLibStream::Read(void* target, int length)
{
    if (length <= 0 || ended)
        return 0;
    if (compressing || !state)
        ThrowNotImplemented("read from stream");
    state->next_out = (Bytef*)target;
    state->avail_out = length;
    while (state->avail_out && !ended) {
        if (state->avail_in == 0) {
            // Reads ahead by up to a buffer, so the inner stream may end up behind the compressed
            // data. Running out of input before the end mark is an error.
            int count = inner->Read(buffer, sizeof buffer);
            if (count <= 0)
                ThrowInvalid(OxException::General);
            state->next_in = buffer;
            state->avail_in = count;
        }
        // Z_BUF_ERROR only says that no progress was possible; the loop then fetches more input.
        int result = inflate(state, Z_SYNC_FLUSH);
        ended = result == Z_STREAM_END;
        if ((result != Z_OK && result != Z_BUF_ERROR && !ended) || IsOutOfProportion(*state))
            ThrowInvalid(OxException::InvalidData);
    }
    // Less than the requested length is returned only when the compressed data has ended.
    int count = length - (int)state->avail_out;
    total += count;
    return count;
}
