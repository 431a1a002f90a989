/*
 * Decodes a FLAC stream through libFLAC, which calls back for input, for the stream's properties
 * and for each decoded block. The callbacks share a Reading, passed as the client pointer.
 * OnMetadata must size the sample before OnWrite can fill it, and `position` counts what has
 * arrived. The load succeeds only if decoding, checksum and sample count all agree; otherwise the
 * sample is left empty and an exception is thrown.
 */
#include "dsp/Vectors.h"
#include "dsp/audiofiles/AudioFile.h"
#include "dsp/audiofiles/FileContents.h"

#include <FLAC/stream_decoder.h>

namespace {
// Lives on the stack of ReadFLACFile, which finishes and deletes the decoder before leaving.
struct Reading {
    OxStream& stream;
    OxAudioSample& sample;
    int position = 0; // samples decoded of each channel
};

// Exceptions must not pass through the decoder, which is written in C.
FLAC__StreamDecoderReadStatus OnRead(const FLAC__StreamDecoder*, FLAC__byte* buffer, size_t* length,
                                     void* client)
{
    // The fallback -1 sets a failed read apart from 0, the end of the stream, and makes the
    // decoder abort.
    int count = OxGuard(-1, [&] { return ((Reading*)client)->stream.Read(buffer, (int)*length); });
    *length = count > 0 ? count : 0;
    return count > 0    ? FLAC__STREAM_DECODER_READ_STATUS_CONTINUE
           : count == 0 ? FLAC__STREAM_DECODER_READ_STATUS_END_OF_STREAM
                        : FLAC__STREAM_DECODER_READ_STATUS_ABORT;
}

void OnMetadata(const FLAC__StreamDecoder*, const FLAC__StreamMetadata* metadata, void* client)
{
    OxAudioSample& sample = ((Reading*)client)->sample;
    const FLAC__StreamMetadata_StreamInfo& info = metadata->data.stream_info;
    // The type is tested first because the stream info is valid only for that kind of block. A
    // sample that already has a length ignores further ones. Refused properties leave the length
    // at 0, so the first block aborts in OnWrite; a total of 0, which FLAC uses for an unknown
    // length, ends the same way.
    if (metadata->type != FLAC__METADATA_TYPE_STREAMINFO || sample.Length || info.bits_per_sample < 8 ||
        info.sample_rate < 11000 || info.channels < 1 || info.channels > OxAudioSample::MaxChannels ||
        info.total_samples > FileContents::MaxDecodedSamples / info.channels)
        return;
    OxGuard([&] {
        sample.Prepare(info.channels, info.sample_rate, (int)info.total_samples, false);
        sample.BitDepth = info.bits_per_sample;
    });
}

FLAC__StreamDecoderWriteStatus OnWrite(const FLAC__StreamDecoder*, const FLAC__Frame* frame,
                                       const FLAC__int32* const* channels, void* client)
{
    Reading& reading = *(Reading*)client;
    const OxAudioSample& sample = reading.sample;
    int count = (int)frame->header.blocksize;
    // Keeps the block inside the channels allocated from the metadata; a block that differs in
    // channels or bit depth stops the decoding.
    if (count > sample.Length - reading.position || (int)frame->header.channels != sample.ChannelCount ||
        (int)frame->header.bits_per_sample != sample.BitDepth)
        return FLAC__STREAM_DECODER_WRITE_STATUS_ABORT;
    // The factor is about 2^-31, enlarged for fewer bits: 16 bits give 2^16 x 2^-31 = 2^-15, which
    // takes -32768 to about -1.
    float scale = 4.656613428188905e-10f * float(1ull << (32 - sample.BitDepth));
    for (int c = 0; c < sample.ChannelCount; c++)
        ConvertInt32ToFloat(sample.Channels[c] + reading.position, channels[c], count, scale);
    reading.position += count;
    return FLAC__STREAM_DECODER_WRITE_STATUS_CONTINUE;
}

// libFLAC refuses to start without an error callback, so one is needed even though it does
// nothing.
void OnError(const FLAC__StreamDecoder*, FLAC__StreamDecoderErrorStatus, void*)
{
    // What is missing or damaged shows in the length and the checksum.
}
} // namespace

void ReadFLACFile(OxAudioSample& sample, OxStream& stream)
{
    sample.Free();
    FLAC__StreamDecoder* decoder = FLAC__stream_decoder_new();
    if (!decoder)
        throw OxException("Error allocating flac decoder.");
    // Has to be set before the decoder is initialised.
    FLAC__stream_decoder_set_md5_checking(decoder, true);
    Reading reading = {stream, sample};
    bool ready = FLAC__stream_decoder_init_stream(decoder, OnRead, nullptr, nullptr, nullptr, nullptr,
                                                  OnWrite, OnMetadata, OnError,
                                                  &reading) == FLAC__STREAM_DECODER_INIT_STATUS_OK;
    bool whole = ready && FLAC__stream_decoder_process_until_end_of_stream(decoder);
    // The call stands before && so that it runs after a failed decode too.
    whole = FLAC__stream_decoder_finish(decoder) && whole; // compares the checksum
    // Deleted ahead of the throws below, as nothing else would release it.
    FLAC__stream_decoder_delete(decoder);
    if (!ready)
        throw OxException("Error initializing flac decoder.");
    // The count catches a stream that ends early at a block boundary, where decoding itself may
    // report no failure.
    if (whole && sample.Length > 0 && reading.position == sample.Length)
        return;
    sample.Free();
    throw OxException("Could not load flac file.");
}
