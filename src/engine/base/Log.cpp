/*
 * Passes each line to the current sink, or to the error stream when there is none, with one mutex
 * keeping lines from different threads apart.
 */
#include "engine/base/Log.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace {

std::mutex logMutex;
LogSink logSink;

void write(LogLevel level, const char* prefix, std::string_view line) {
    // Held while the sink runs, so a sink must neither log nor call redirectLog() itself.
    const std::scoped_lock lock(logMutex);
    if (logSink) return logSink(level, line);
    std::fprintf(stderr, "%s%.*s\n", prefix, int(line.size()), line.data());
}

}  // namespace

void logInfo(std::string_view line) {
    write(LogLevel::info, "", line);
}
void logWarning(std::string_view line) {
    write(LogLevel::warning, "warning: ", line);
}
void logError(std::string_view line) {
    write(LogLevel::error, "error: ", line);
}

LogSink redirectLog(LogSink sink) {
    const std::scoped_lock lock(logMutex);
    return std::exchange(logSink, std::move(sink));
}
