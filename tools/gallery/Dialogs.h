#pragma once

class OxPanel;

// Pages of the gallery: fields, menus and trees, and a button for each dialog.
void FillTexts(OxPanel& panel);
void FillDialogs(OxPanel& panel);
