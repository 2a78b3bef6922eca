/*
 * Plays pictures on a sprite by turning the share of a tween's time that has passed into an index
 * into the list of files.
 */
#include "engine/draw/FrameAnimation.h"

#include "engine/base/Services.h"
#include "engine/draw/Pictures.h"

Action playFrames(const std::vector<std::string>& files, double secondsEach) {
    if (files.empty()) return delay(0);
    std::vector<Picture> held;  // read now, and kept from being dropped, so that no frame waits for its file
    for (const std::string& file : files) held.push_back(the<Pictures>().get(file));

    return tweenFrom(double(files.size()) * secondsEach, [files, held](Node& node) -> Change {
        auto* sprite = dynamic_cast<Sprite*>(&node);
        if (!sprite) throw std::logic_error("only a sprite can play frames");
        return [sprite, files](double share) {
            // With 4 files, a share of 0.5 shows index 2. The small addition makes up for rounding
            // just below a whole number, and the minimum keeps a share of 1 on the last file.
            const std::string& file = files[std::min(size_t(share * double(files.size()) + 1e-6), files.size() - 1)];
            if (file != sprite->file()) sprite->setPicture(file);
        };
    });
}

void FrameAnimation::init() {
    if (files_.empty()) return;
    setPicture(files_.front());
    run(forever(playFrames(files_, secondsEach_)));
}
