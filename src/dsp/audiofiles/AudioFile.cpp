/*
 * Picks a loader by the extension of the path, or tries one after the other when the extension is
 * unknown. Each loader goes through Load, which opens a stream of its own, so an attempt starts at
 * the beginning of the file whatever the previous one consumed. An exception from a loader chosen
 * by extension goes to the caller, without a try of the other formats.
 */
#include "dsp/audiofiles/AudioFile.h"

#include "core/Format.h"
#include "core/StdFileStream.h"

#include <initializer_list>

using Loader = void (*)(OxAudioSample&, const OxString&);

static void Load(OxAudioSample& sample, const OxString& path, void (*read)(OxAudioSample&, OxStream&))
{
    OxStdFileStream stream(path, OxStdFileStream::ForReading);
    read(sample, stream);
}

void LoadKAFFile(OxAudioSample& sample, const OxString& path)
{
    Load(sample, path, ReadKAFFile);
}

void LoadWAVFile(OxAudioSample& sample, const OxString& path)
{
    Load(sample, path, ReadWAVFile);
}

void LoadAIFFFile(OxAudioSample& sample, const OxString& path)
{
    Load(sample, path, ReadAIFFFile);
}

void LoadMPEGFile(OxAudioSample& sample, const OxString& path)
{
    Load(sample, path, ReadMPEGAudioFile);
}

void LoadFLACFile(OxAudioSample& sample, const OxString& path)
{
    Load(sample, path, ReadFLACFile);
}

static Loader FindLoader(const OxString& extension)
{
    static constexpr struct {
        // Extensions are matched without regard to case; `compared` limits how many characters
        // count.
        const char* extension;
        int compared;
        Loader load;
    } Formats[] = {{"mp3", OxString::Max, LoadMPEGFile},
                   {"flac", OxString::Max, LoadFLACFile},
                   {"wav", OxString::Max, LoadWAVFile},
                   {"aif", 3, LoadAIFFFile}, // "aiff" as well
                   {"kaf", OxString::Max, LoadKAFFile}};
    for (const auto& format : Formats)
        if (extension.CompareNoCase(0, format.extension, 0, format.compared) == 0)
            return format.load;
    return nullptr;
}

// The first loader that returns without an OxException wins, even if it found no samples;
// exceptions of other types end the search.
static void TryAllLoaders(OxAudioSample& sample, const OxString& path)
{
    for (Loader load : {LoadWAVFile, LoadAIFFFile, LoadKAFFile, LoadFLACFile, LoadMPEGFile})
        try {
            return load(sample, path);
        } catch (const OxException&) {
        }
    OxThrow(OxException::General, "Unknown audio format {0}.", path);
}

void OpenAudioFile(OxAudioSample& sample, const OxString& path)
{
    if (Loader load = FindLoader(path.GetAfterLastDot()))
        load(sample, path);
    else
        TryAllLoaders(sample, path);
    // A loader can succeed without sound, as ImportPCM does when the data is shorter than one
    // frame.
    if (sample.Length < 1)
        OxThrow(OxException::General, "Empty audio file.");
}
