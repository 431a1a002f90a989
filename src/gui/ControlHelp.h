#pragma once

#include <initializer_list>

class OxXMLItem;

// What BuildHelp tells of a kind of control: its name, what it is for, and what mouse and keys do. Texts are
// translated here; null ones are left out. Keys stand between <control> and </control>.
void OxDescribeControl(OxXMLItem& item, const char* name, const char* description,
                       std::initializer_list<const char*> actions = {});
void OxDescribeActions(OxXMLItem& item, std::initializer_list<const char*> actions); // what mouse and keys do
