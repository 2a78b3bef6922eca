/*
 * Plays the entrance of a hero with his own pictures and voice, and closes when the animation
 * completes. With information wanted, showInfo halts the figure on the way, and touchEnded sets it
 * going again towards that end.
 */
#include "app/scenes/Fight/Result/NewHeroEnter.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "engine/figure/Figure.h"

void openNewHeroEnter(FightLayer& battle, std::string_view bossId, Callback<> onClose) {
    open<NewHeroEnter>(battle, std::string(bossId), NewHeroEnter::Info::with).onClose = [onClose](Changed) {
        onClose();
    };
}

void NewHeroEnter::initUI() {
    loadCsbFile("CSB/BattleField/NewHeroEnter.csb");
    MusicDirector::playEffectCV(formatText("sound/hero/%s0%d.mp3", HFunc::getCVCid(cid_), HFunc::random(1, 2)));
    MusicDirector::playEffect("sound/bossintroduce.mp3");

    armature_ = &ui_.put<Figure>("figure", "Img/UiSpine/NewbieEnter/NewbieEnter.ExportJson");
    // Each bone gets the hero's picture as its display 1 and is forced to show it; a bone that the
    // figure lacks is passed over.
    for (const auto& [name, picture] :
         {std::pair("card", "IMGUI/Card/Body/%s.png"), std::pair("title", "IMGUI/Card/NameEx/%s_title.png"),
          std::pair("name", "IMGUI/Card/Name/%s.png")})
        if (Bone* bone = armature_->bone(name)) {
            bone->setDisplay(1, make<Sprite>(formatText(picture, cid_)));
            bone->force(1);
        }
    armature_->onComplete = [this](const std::string&) { deleteMe(); };
    armature_->play("NewbieEnter");
    if (info_ == Info::with) after(0.7, [this] { showInfo(); });
}

void NewHeroEnter::showInfo() {
    // At speed 0 the animation cannot complete, so the window stays open until a touch sets the
    // speed back to 1.
    armature_->speed = 0;
    const Json hero = the<DICT>().getBaseCardByCid(cid_);
    std::string partners;
    // A partner without a name in the dictionary is listed by its raw entry.
    for (const Json& partner : hero["together_list"].items())
        partners += (partners.empty() ? "" : ", ") +
                    the<DICT>().getBaseCardByCid(partner.toText())["name"].orElse(partner).toText();
    ui_.text("partners", partners);
    ui_.text("role", hero["card_desc2"]);
    ui_.text("story", hero["card_desc"]);
    ui_.show("info");
    ui_.get("goOn").run(forever(seq(scaleTo(0.5, 1.2f), scaleTo(0.5, 0.9f))));
}

void NewHeroEnter::touchEnded(const Touch&) {
    // Touches count only while the figure is halted, so nobody skips the entrance before the
    // information has come.
    if (armature_->speed > 0) return;
    armature_->speed = 1;
    ui_.show("info", false);
}
