#pragma once

#include <optional>
#include <span>

#include "AppSettings.h"
#include "engine/base/Files.h"
#include "engine/base/Geometry.h"
#include "program/Autopilot.h"

// What the program was asked for, with the settings that its settings file and its arguments add up to.
struct CommandLine {
    bool help = false;
    bool headless = false;
    Size window = designSize;
    Path data;                           // the writable folder
    std::optional<int> frames;           // quits after so many
    Path shot;                           // where a picture of the last frame goes
    std::vector<Autopilot::Step> steps;  // played first; the frames are counted from their end
    AppSettings settings;

    static const char* const usage;
    static Result<CommandLine> parse(std::span<const std::string> arguments);
};
