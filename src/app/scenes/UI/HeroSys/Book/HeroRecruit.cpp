/*
 * Recruits a hero for shards and gold. The request lives in RecruitingLayer, so HeroPatchLayer and
 * the HeroRecruit dialog send it the same way.
 */
#include "app/scenes/UI/HeroSys/Book/HeroRecruit.h"

#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"

const CardModule& RecruitingLayer::hero() const {
    return the<CardData>().getBaseCardByCid(cid_);
}

void RecruitingLayer::recruit() {
    // Gold equal to the price passes; with less, a toast appears and nothing is sent.
    if (the<UserData>().getUserInfo().gold_ < hero().patch_gold_) return showToast(getLanText("T_noGold"));
    send(Req::CardMakeCardsByPatch, {{"card_patch", cid_ + "_patch"}});
}

void HeroRecruit::initUI() {
    loadDialog("CSB/HeroSys/HeroRecruit.csb", Outside::press);
    ui_.keep<ComHeroArmature>("figure", cid_).changeWeapon(hero().default_weapon_);
    // One full turn takes 16 seconds, without end.
    ui_.get("rays").run(forever(rotateBy(16, 360)));
    ui_.text("recruitText", getLanText("HeroRecruitTip", hero().name_));
    ui_.amount("userGold", "gold", the<UserData>().getUserInfo().gold_);
    ui_.amount("needGold", "gold", hero().patch_gold_);
    ui_.button("btnRecruit", {anniu(2), getLanText("Text_HeroTempleRecruit1"), 35}, [this] { recruit(); });
}
