/*
 * Turns the power banners on the stage into one line of text, so that tests can compare the old
 * power, the sign and the change at once.
 */
#pragma once

#include "app/Common/Labels/ColorLabel.h"
#include "app/TestStage.h"
#include "engine/text/DigitLabel.h"

// What the fight-power banners on the running scene read, the oldest first: "154+8 162-10".
inline std::string powerBanners(TestStage& stage) {
    std::string read;
    for (const ColorLabel* line : stage.all<ColorLabel>()) {
        if (line->parent()->name != "powerLine") continue;
        if (!read.empty()) read += ' ';
        // The sign is a picture, known by its file name; any other child must be a DigitLabel,
        // since the cast is unchecked.
        for (Node* piece : line->children())
            if (const auto* sign = dynamic_cast<Sprite*>(piece))
                read += sign->file().ends_with("Plus.png") ? '+' : '-';
            else
                read += static_cast<DigitLabel*>(piece)->text();
    }
    return read;
}
