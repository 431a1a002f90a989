#include "gui/editors/SampleDialog.h"

#include "core/Format.h"
#include "dsp/audiofiles/AudioFile.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/files/FileDialog.h"

bool OxLoadSample(OxAudioSample& sample, const char* title, OxControl& owner)
{
    OxFileTypeList types;
    types.Add(new OxFileType{"Audio files", {}});
    OxString("wav;mp3;flac").Split(';', types[0]->extensions);
    OxFileDialog dialog("AudioFileAnalysis", OxFileDialog::Open, OxTranslate(title), types);
    if (dialog.RunModal(&owner) != OxModalValue::OK)
        return false;
    return OxReportErrors(&owner, [&] {
        sample.FileName = dialog.GetFilePath();
        OpenAudioFile(sample, sample.FileName);
    });
}
