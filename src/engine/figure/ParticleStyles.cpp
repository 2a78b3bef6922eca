/*
 * Reads each style file at most once when it exists, and hands out copies with the picture already
 * looked up.
 */
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/draw/Pictures.h"
#include "engine/figure/ParticleStyle.h"

ParticleStyle ParticleStyles::get(std::string_view file) {
    const ParticleStyle none{.duration = 0, .rate = 0};
    if (const auto found = styles_.find(file); found != styles_.end()) return found->second;
    const auto text = the<Files>().read(file);
    if (!text) return none;
    const auto read = ParticleStyle::read(*text, file);
    if (!read) logError(read.error());
    // A file that can't be parsed is kept as the empty style, so its error is logged only once.
    ParticleStyle& style = styles_[std::string(file)] = read ? *read : none;
    if (!style.pictureFile.empty()) style.picture = the<Pictures>().get(style.pictureFile);
    return style;
}
