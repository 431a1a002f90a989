/*
 * Answers a dialog from a posted notification: the keys are stored before the post, and Answer
 * then keeps the caption in title and sends each key, down and up, to the foreground control.
 */
#pragma once

#include "gui/Control.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

#include <gtest/gtest.h>

// Presses keys in the dialog that opens next.
struct DialogUser : OxEventTarget {
    explicit DialogUser(std::initializer_list<int> pressed)
    {
        for (int key : pressed)
            keys.Add(key);
        opened.AddHandler(this, &DialogUser::Answer);
        opened.Post({});
        OxWindows::ForceExecuteEvents();
    }
    void Answer(OxOnNotifyParams*)
    {
        OxControl* dialog = OxWindows::Get()->GetWindowSystem().GetForegroundControl();
        // ASSERT_TRUE leaves this function alone: without a foreground control no key is sent,
        // title stays unset and the calling test goes on.
        ASSERT_TRUE(dialog);
        title = dialog->GetCaption();
        for (int key : keys)
            for (auto type : {OxSystemEvent::KeyDown, OxSystemEvent::KeyUp}) {
                OxSystemEvent event;
                event.type = type;
                event.key = key;
                dialog->DispatchEvent(event);
            }
    }

    OxOnNotify opened;
    OxList<int> keys;
    OxString title;
};
