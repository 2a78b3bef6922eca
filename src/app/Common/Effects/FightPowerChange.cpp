// The banner that drops in from the top when the fight power has changed.

#include "app/Common/Toolkit.h"
#include "app/Openers.h"

void showFightPowerChange(int64_t oldPower, int64_t newPower, PowerOf whose) {
    const Ui ui = Ui::load(the<Director>().running().content(), "CSB/Common/FightPowerChange.csb");
    if (whose == PowerOf::hero) ui.picture("caption", "IMGUI/Common/herofightPower.png");

    auto& line = ui.keep<ColorLabel>("powerLine");
    const auto addNumber = [&line](int64_t number) {
        line.addSpriteEx(
            make<DigitLabel>("IMGUI/HeroSys/HeroInfo/fightPowerNumImg.png", Size{28, 32}, '0', std::to_string(number)));
    };
    addNumber(oldPower);
    line.addSprite(newPower > oldPower ? "IMGUI/Common/fightPowerPlus.png" : "IMGUI/Common/fightPowerMinus.png");
    addNumber(std::abs(newPower - oldPower));
    line.setCenter();

    // A flat window cuts off the content's top.
    Node& banner = ui.root();
    const Point above = banner.pos + Point{0, std::min(0.f, SCALEOFFSET())};
    banner.pos = above;
    banner.z = Over::banner;
    banner.run(seq(moveBy(0.3, {0, -140}, ease::elasticOut(1)), delay(0.6), moveTo(0.3, above, ease::elasticIn(1)),
                   removeSelf()));
}
