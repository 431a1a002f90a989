/*
 * Runs a modal file dialog, then opens the chosen file inside OxReportErrors, whose result becomes
 * the return value. A cancel returns before the caller's sample is touched.
 */
#include "gui/editors/SampleDialog.h"

#include "core/Format.h"
#include "dsp/audiofiles/AudioFile.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/files/FileDialog.h"

bool OxLoadSample(OxAudioSample& sample, const char* title, OxControl& owner)
{
    OxFileDialog dialog("AudioFileAnalysis", OxFileDialog::Open, OxTranslate(title),
                        OxFileTypeList("Audio files", "wav;aif;aiff;mp3;flac"));
    if (dialog.RunModal(&owner) != OxModalValue::OK)
        return false;
    return OxReportErrors(&owner, [&] {
        sample.FileName = dialog.GetFilePath();
        OpenAudioFile(sample, sample.FileName);
    });
}
