/*
 * Dresses a `QVButton` from one `ButtonLook`: picture, text, scale, outline and sound. `setLook`
 * changes it later and redoes the label only if something differs. Both controls here play their
 * sound and then call `onClick`.
 */
#include "app/Common/Buttons/StandardButton.h"

#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Rules/Colors.h"
#include "engine/base/Format.h"
#include "engine/scene/Input.h"

namespace {

constexpr float captionShare = 0.84f;  // of the picture's width

void play(Click sound) {
    switch (sound) {
    case Click::sure: return MusicDirector::playUISure();
    case Click::close: return MusicDirector::playUIClose();
    case Click::recall: return MusicDirector::playUIRecall();
    case Click::award: return MusicDirector::playUIAward();
    case Click::silent: return;
    }
}

Color outlineOn(std::string_view picture) {
    // Numbers start at 1, in `anniu` as in `AnniuOLColor[number]`.
    for (int number = 1; number <= std::ssize(AnniuOLColor.colors); ++number)
        if (picture == anniu(number)) return AnniuOLColor[number];
    return Palette::ink;
}

}  // namespace

std::string anniu(int number) {
    return formatText("IMGUI/Common/anniu%d.png", number);
}

void StandardButton::init() {
    QVButton::init();
    showLook();
}

void StandardButton::setLook(const ButtonLook& look) {
    // First, because `showLook` measures the sprite that this may rebuild.
    setImg(look.picture);
    if (look.text != look_.text) the<Input>().forget(*this);  // a double tap adds a friend and doesn't delete him
    // Catches a text changed behind `look_`, as by `setTextEx`: the looks may compare equal and
    // the label still need redoing.
    const bool retitled = textLb() && textLb()->text() != look.text;
    if (std::exchange(look_, look) != look || retitled) showLook();
}

void StandardButton::showLook() {
    setScale(look_.scale);
    if (look_.text.empty() && !textLb()) return;
    // On a picture 200 wide the text gets 168.
    setText({.text = look_.text,
             .size = look_.size,
             .labOutLine = look_.outline ? *look_.outline : outlineOn(look_.picture),
             .room = btnSp().size.width * captionShare});
}

void StandardButton::triggerTouch() {
    play(look_.sound);
    onClick();
}

void TapArea::triggerTouch() {
    play(sound);
    onClick();
}
