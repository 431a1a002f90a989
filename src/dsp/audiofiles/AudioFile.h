#pragma once

#include "core/Stream.h"
#include "dsp/audiofiles/AudioSample.h"

// Reading sound files. Whatever is wrong with a file ends in an OxException, which leaves an empty sample or
// a part of the sound.

void OpenAudioFile(OxAudioSample& sample,
                   const OxString& path); // the name or the content tells the format

void LoadKAFFile(OxAudioSample& sample, const OxString& path);
void LoadWAVFile(OxAudioSample& sample, const OxString& path);
void LoadAIFFFile(OxAudioSample& sample, const OxString& path);
void LoadMPEGFile(OxAudioSample& sample, const OxString& path);
void LoadFLACFile(OxAudioSample& sample, const OxString& path);

void ReadKAFFile(OxAudioSample& sample, OxStream& stream);
void ReadWAVFile(OxAudioSample& sample, OxStream& stream);
void ReadAIFFFile(OxAudioSample& sample, OxStream& stream);
void ReadMPEGAudioFile(OxAudioSample& sample, OxStream& stream); // layers I to III, also inside WAV and MPEG
void ReadFLACFile(OxAudioSample& sample, OxStream& stream);
