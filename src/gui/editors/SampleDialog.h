#pragma once

class OxAudioSample;
class OxControl;

// Lets the user choose a sound file and reads it. False when he cancels or it can't be read, which he is
// told.
bool OxLoadSample(OxAudioSample& sample, const char* title, OxControl& owner);
