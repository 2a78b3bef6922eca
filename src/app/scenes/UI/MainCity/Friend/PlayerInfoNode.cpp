/*
 * Shows another player from a single detail reply and lets the viewer act on him. The first such
 * reply is kept in `player_`, and `build` then draws every part from it; until then only the
 * waiting state is shown. Whether a name was given decides the mode: with one the card has just a
 * confirm button beside the way to the city, without one it offers friendship and gifts. Replies
 * to other requests redraw the friend button and mark the card as changed.
 */
#include "app/scenes/UI/MainCity/Friend/PlayerInfoNode.h"

#include "app/Common/Figures/LordFigure.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Icons/ComVipNode.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/Social/FriendData.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Openers/City.h"
#include "app/Openers/Players.h"
#include "app/scenes/UI/GodWeapon/GodWeaponDetailTontrol.h"
#include "rules/protocol/InputChecks.h"

void openPlayerCard(Mortal& opener, const std::string& uid, PlayerCardView card) {
    // The callback runs on closing whether or not anything has changed; the `Changed` value is
    // dropped.
    open<PlayerInfoNode>(opener, uid, card.name).onClose = [closed = std::move(card.onClose)](Changed) { closed(); };
}

void PlayerInfoNode::initUI() {
    loadDialog("CSB/MainCity/Friend/PlayerInfoNode.csb");
    ui_.show("details", false);
    // With a name, `username` carries it encoded and `night` is 1. Without one, `username` is an
    // empty Json and `night` is 0.
    send(Req::MainUserDetailMessage, {{"other_uid", uid_},
                                      {"username", showsOnly() ? Json(ComFunc::encodeURI(name_)) : Json()},
                                      {"night", showsOnly() ? 1 : 0}});
}

// A second detail reply changes nothing once `player_` exists. Any other reply may come before the
// details, so the button is redrawn only if there is a player to show it for.
void PlayerInfoNode::cbRequest(Request request, const Json& reply) {
    if (request != Req::MainUserDetailMessage) {
        markChanged();
        if (player_.exists()) upDateBtn();
    } else if (!player_.exists()) {
        player_ = reply;
        build();
    }
}

void PlayerInfoNode::build() {
    ui_.show("waiting", false);
    ui_.show("details");
    showTexts();
    showGodWeapon();
    createHero();
    showHeroes();
    showButtons();
}

void PlayerInfoNode::showTexts() {
    ui_.text("name", player_["name"]);
    ui_.text("level", "Lv." + player_["lv"].toText());
    ui_.put<ComVipNode>("vip", player_["vip_lv"].toInt(), Align::left);
    const Json stats = player_["leader_attr"];
    ui_.text("num1", stats["hp"].toInt());
    ui_.text("num2", stats["attack"].toInt());
    ui_.text("num3", stats["defence"].toInt());
    ui_.text("num4", stats["mdefence"].toInt());
    ui_.text("leaderPower", getLanText("FrindTip3") + std::to_string(player_["total_strength"].toInt()));
    ui_.text("allCardPower", getLanText("FrindTip4") + std::to_string(player_["total_cards_strength"].toInt()));
}

void PlayerInfoNode::showGodWeapon() {
    const Json record = player_["god_weapon_info"];
    // An unknown or absent weapon id leaves the icon's place empty; the rest of the card is still
    // built.
    if (!the<DICT>().getBaseLgWeaponCfgById(record["lgw_id"].toText()).exists()) return;
    LGWeaponModule weapon(record["lgw_id"].toText());
    weapon.update(record);
    const std::string form = player_["shaper"].toText();
    auto& icon = ui_.put<ComStuffHead>("gWeaponNode", StuffInfo(weapon));
    icon.setScale(0.8f);
    icon.showLv("Lv." + std::to_string(weapon.lv_), {}, Color::white, Color::black);
    icon.showGodOtherShaper(ComFunc::getGodWeaponShowInfo(weapon.lg_id_, weapon.lv_, form));
    // Weapon and form are captured by value because both are locals that end with this method.
    icon.onClick = [this, weapon, form] {
        MusicDirector::playUISure();
        open<GodWeaponDetailTontrolEx>(*this, GodWeaponDetailTontrolEx::Shown{weapon, form});
    };
}

void PlayerInfoNode::createHero() {
    Node& holder = ui_.get("aNode");
    holder.removeChildren();
    addLord(holder, player_, {0, 235}).pos.y = -70;
}

void PlayerInfoNode::showHeroes() {
    constexpr float pitch = 97;
    Node& row = ui_.get("cardNode");
    // Each entry is a pair of card id and hero record. Ids missing from the dictionary are
    // skipped.
    for (const Json& pair : player_["cards"].items()) {
        const std::string cid = pair[size_t(0)].toText();
        if (!the<DICT>().getBaseCardByCid(cid).exists()) continue;
        CardModule hero(cid);
        hero.update(pair[1]);
        // Counted from the heads already in the row, so a skipped hero leaves no gap: the third
        // head shown stands at 97 * 2 = 194. It must be read before the new head is added.
        const float x = pitch * float(row.children().size());
        auto& head = row.add<ComHeroHead>(HeroPortrait(hero));
        head.pos.x = x;
        head.setScale(0.8f);
        head.touch = TouchMode::off;
    }
    ui_.show("noHeroes", row.children().empty());
}

void PlayerInfoNode::showButtons() {
    const std::string place = player_["city_pos"].toText();
    const size_t comma = place.find(',');
    cityX_ = int(Json(place.substr(0, comma)).toInt());
    // "12,34" gives 12 and 34. Without a comma the second number is 0, which hides the city button
    // below.
    cityY_ = comma == place.npos ? 0 : int(Json(place.substr(comma + 1)).toInt());
    const bool isOnMap = cityX_ > 0 && cityY_ > 0 && ComFunc::getIsOpen(Feature::SLG, Quiet::yes);
    ui_.button("cityNode", {"IMGUI/SLGRes/goCity.png"}, [this] { goToCity(); }).visible = isOnMap;

    // Here `btnNode1` only closes the card, and the gift button is not set up. `upDateBtn` checks
    // the mode again, because replies call it as well.
    if (showsOnly()) {
        ui_.button("btnNode1", {anniu(2), getLanText("T_sure"), 35}, [this] { dismiss(); });
        return;
    }
    ui_.button("btnNode2", {anniu(2), getLanText("ChatTip5"), 35}, [this] { openGiftSender(*this, player_); });
    upDateBtn();
}

void PlayerInfoNode::upDateBtn() {
    if (showsOnly()) return;
    const bool isFriend = the<FriendData>().getIsMyFriend(uid_);
    // The lambda keeps the state it was built with, so the button must be built anew after each
    // reply to turn from adding into deleting. Only adding requires the friends feature to be
    // open; deleting is possible without it.
    ui_.button("btnNode1", {anniu(isFriend ? 3 : 2), getLanText(isFriend ? "DeleteFirend" : "ChatTip7"), 35},
               [this, isFriend] {
                   if (isFriend || ComFunc::checkOpen(Feature::friend_))
                       send(isFriend ? Req::FriendDelFriend : Req::FriendAddFriend, {{"fid", uid_}});
               });
}

void PlayerInfoNode::goToCity() {
    const std::string question = getLanText("SLGSOneTip3", cityX_, cityY_, player_["name"].toText());
    open<TipNode>(*this, TipNode::okCancel(question, [this] {
        // The goal is stored before the card goes, since both coordinates are its members, and
        // before the jump that leads to the map.
        the<SLGData>().goal = {cityX_, cityY_};
        deleteMe();
        setPoPRootSceneJump("goToSLG");
    }));
}
