#pragma once

#include <functional>
#include <string_view>

// The log: one line for each event, to the error stream. Any thread may write. Never give it a password, a token or
// text that the player typed.
enum class LogLevel { info, warning, error };

void logInfo(std::string_view);
void logWarning(std::string_view);
void logError(std::string_view);

// Sends all lines to `sink` instead (an empty one: to the error stream again) and answers the sink before it.
using LogSink = std::function<void(LogLevel, std::string_view)>;
LogSink redirectLog(LogSink sink);
