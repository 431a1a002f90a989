#include "Sheets.h"

#include "gui/Panel.h"
#include "gui/editors/ADSREditor.h"
#include "gui/editors/SignalGeneratorEditor.h"
#include "shapes/ADSR.h"

namespace {

void FillADSR(OxPanel& panel)
{
    static OxADSR adsr;
    panel.SetClientControl(new OxADSREditor(&panel, "adsr", adsr, OxEditorMode::Sliders));
}

void FillGenerator(OxPanel& panel)
{
    panel.SetClientControl(new OxSignalGeneratorEditor(&panel, "generator"));
}
} // namespace

void FillEditors(OxPanel& sheet)
{
    AddColumns(sheet, {{"ADSR", FillADSR}, {"Signal generator", FillGenerator}});
}
