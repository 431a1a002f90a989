#pragma once

#include "gui/Control.h"

// Control that shows a content: the base of statics, buttons and value controls.
class OxControlContent : public OxControl {
public:
    OxControlContent(OxControl* parent, const OxString& id, const OxContentDataRef& content);

    virtual OxContentDataRef GetContent(); // what is shown now
    void SetContent(const OxContentDataRef& newContent);
    void ReplaceContent(const OxContentDataRef& newContent); // without repainting

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    int ComputePlasticSize(Axis given, int length) override;
    void PaintFrame(OxDrawer& drawer) override;
    void Paint(OxDrawer& drawer) override;

protected:
    virtual void OnContentChanged(OxContentDataRef& /*changed*/) {} // adapts a new content to the control

    OxContentDataRef content;
};
