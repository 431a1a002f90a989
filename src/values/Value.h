#pragma once

#include "core/CharFilter.h"
#include "values/Storable.h"
#include "values/ValueBinding.h"

class OxContentDataRef;
class OxValue;

// Shows and reads a value in a form of its owner's choice; the context is the value's tag. With an empty text
// the result is the display text; any other text is read into the value.
using OxValueTextConverter = OxString (*)(OxValue& value, const OxString& text, void* context);

// Edits one variable of its owner within limits: by steps, by a position from 0 to 1, by text. Operations
// that set it tell whether it changed. Not locked: the owner's lock holds for it.
class OxValue : public OxStorable {
public:
    virtual void LoadDefinition(OxXMLItem& item); // attributes of an element that describes the value
    virtual const OxCharFilter::Interface& GetCharFilter() const = 0;

    // Texts as the user reads and types them
    virtual OxString GetDisplayText() const;
    virtual bool SetFromDisplayText(const OxString& text); // always true with a converter
    virtual OxString FormatValue() const = 0;
    virtual bool ParseText(const OxString& text) = 0;
    virtual OxString GetTextFrom01(double position) const = 0; // describes the value that stands there
    virtual OxString GetTextForIndex(int index) const;

    // The same as content of controls; defined beside OxContentDataRef.
    OxContentDataRef GetContent() const;
    OxContentDataRef GetContentForIndex(int index) const;

    virtual void Clamp() = 0;
    virtual bool Step(int count, int speed) = 0; // each speed doubles the step, up to the largest
    virtual bool StepSmall(int count) = 0;       // counts notches of a mouse wheel

    virtual double GetNormalized() const = 0;
    virtual bool SetNormalized(double position) = 0;

    virtual int GetStepCount() const = 0; // number of discrete positions; 0 is continuous
    int GetIndex() const;
    virtual bool SetIndex(int index);
    virtual int GetMenuColumnCount() const { return 0; } // 0 leaves it to the menu

    OxValueTextConverter textConverter = nullptr;

protected:
    bool StepPosition(int count); // counts thousandths of the range

private:
    double GetPosition(int index) const;
};
