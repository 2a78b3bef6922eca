/*
 * Shows a number as a row of digit pictures that moves, fades and removes itself. `init` sets up
 * an empty inner node and starts its motion; `catchUp` fills it with digits later, once. The
 * motion runs on the inner node, so the outer one can be shifted down without disturbing it. A
 * type picks the folder of the digits, while the sign of the number picks the motion.
 */
#include "app/scenes/Fight/Effects/HurtNum.h"

#include "app/Data/Rules/HFunc.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Director.h"
#include "rules/Stats.h"

namespace {

constexpr const char* killPicture = "Img/Fight/hp/kill.png";
constexpr float highestStart = 590;
constexpr float advanceShare = 0.66f;  // of a digit's picture: the rest is room for its outline

std::string digitPicture(enHurtNumType type, char digit) {
    using enum enHurtNumType;
    const std::string folder = type == Critical                   ? "critical"
                               : type == Kezhi                    ? "kezhi"
                               : type == Beikezhi                 ? "beikezhi"
                               : type == Recover || type == Anger ? "recover"
                                                                  : "normal";
    return "Img/Fight/hp/" + folder + "/" + digit + ".png";
}

// One draw sets both the sideways way and the height, so a number that goes further right also
// goes higher: 15 moves it by (15, 75), -15 by (-15, 45). The whole leap takes 0.64 s, a third of
// a second of it at rest.
Action leap(float scale) {
    const int64_t aside = HFunc::random(-15, 15);
    return seq(together(moveBy(0.1, {aside, 60 + aside}), scaleTo(0.1, scale)), moveBy(0.02, {0, 10}),
               moveBy(1.0 / 30, {0, -10}), moveBy(0.02, {0, 15}), delay(1.0 / 3),
               together(fadeOut(1.0 / 15), moveBy(2.0 / 15, {0, 30})));
}

}  // namespace

void HurtNum::init() {
    number_ = &add<Node>();
    number_->passesOpacity = true;
    // Zero counts as a gain here and rises without a leap.
    const bool loss = params_.num > 0;
    const float scale = params_.bCritical ? 1.05f : 0.7f;
    number_->pos.y = loss ? -30 : 0;
    // A loss starts at scale 0, and `leap` makes it grow to its full size; a gain has that size
    // from the start.
    number_->setScale(loss ? 0 : scale);
    number_->run(seq(loss ? leap(scale) : seq(moveBy(0.5, {0, 100}), fadeOut(0.5)), call([this] { remove(); })));
}

// The digits are only set, and placed, when somebody looks.
void HurtNum::catchUp() {
    // The flag is set on the first call, so later ones neither add the digits again nor lower the
    // number again.
    if (std::exchange(written_, true)) return;
    // Over the back row it would rise behind the HUD's top row, or off the screen.
    if (running()) pos.y -= std::max(0.f, toNode(the<Director>().running().content(), {}).y - highestStart);
    float width = 0;
    for (const std::string& picture : pictures()) {
        Sprite& digit = number_->add<Sprite>(picture);
        const float advance = digit.size.width * advanceShare;
        digit.pos.x = width + advance / 2;
        width += advance;
    }
    // Centres the row on the node. Two digits with an advance of 20 stand at 10 and 30, and move
    // to -10 and 10.
    for (Node* digit : number_->children()) digit->pos.x -= width / 2;
}

std::vector<std::string> HurtNum::pictures() const {
    if (params_.hurtType == enHurtNumType::SecKill) return {killPicture};
    std::vector<std::string> digits;
    // The sign is dropped: a loss and a gain of the same size have the same digits.
    for (char digit : std::to_string(std::abs(wholeOf(params_.num))))
        digits.push_back(digitPicture(params_.hurtType, digit));
    return digits;
}

std::vector<std::string> HurtNum::allPictures() {
    using enum enHurtNumType;
    std::vector<std::string> all{killPicture};
    // Debuff and Anger are left out because they share the folders of Normal and Recover. A type
    // with a folder of its own has to be added here as well as in `digitPicture`.
    for (enHurtNumType type : {Normal, Critical, Kezhi, Beikezhi, Recover})
        for (char digit = '0'; digit <= '9'; ++digit) all.push_back(digitPicture(type, digit));
    return all;
}
