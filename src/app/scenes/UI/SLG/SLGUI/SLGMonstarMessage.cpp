/*
 * Tells of a monster on the map, its strength, its drops and the rally against it, and lets the
 * player start one. The place is looked up in the store by its cell whenever it is needed, so
 * redraws follow the map's news. doReq asks for the rally leader's details if they aren't at hand
 * and draws at once; their reply draws again. News, joining and withdrawing pass through doReq,
 * while a rally that has been started closes the dialog.
 */
#include "app/scenes/UI/SLG/SLGUI/SLGMonstarMessage.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/UI/SLG/MapActions.h"
#include "app/scenes/UI/SLG/MapFeatures.h"
#include "app/scenes/UI/SLG/SLGScene.h"
#include "app/scenes/UI/SLG/SLGUI/MusterPanel.h"

namespace {

SLGData& map() {
    return the<SLGData>();
}

// Hands out a copy, or an empty place when the store has none for the cell, so callers need no
// test for null and hold nothing that the next news could replace.
MapPlace placeAt(MapCell cell) {
    const MapPlace* place = map().getMapPosInfo(cell);
    return place ? *place : MapPlace();
}

}  // namespace

CLayerBase* FromMap::monster(Node& screen, const MapPlace& place) {
    return &open<SLGMonstarMessage>(screen, place.cell);
}

void SLGMonstarMessage::initUI() {
    loadDialog("CSB/SLG/SLGMonstarMessage.csb");
    const MapPlace place = placeAt(cell_);
    const Json monster = the<DICT>().slgmonCfg[std::to_string(place.lv)];
    ui_.text("title", MapActions::nameOf(place));
    ui_.text("posTip", formatText("x:%d,y:%d", cell_.x, cell_.y));
    ui_.text("monsterLv", monster["name"]);
    ui_.text("suggestPower", getLanText("SLGOneTop9") + monster["fight_power"].toText());
    ui_.picture("monhead", MapPictures::getOrePic("mon", monster["mon_id"].toText()));
    // A record without mon_hp counts as a monster nobody has hurt yet.
    ui_.text("restBlood",
             getLanText("SLGQuone5", MapRules::percentLeft(place.record["mon_hp"].toInt(MapRules::wholeHero))));
    showDrops(monster);
    ui_.button("togeherBtn", {anniu(2), getLanText("SLGmarTwo2"), 30}, [this] { startRally(); });
    followMusters(*this, [this] { doReq(); });
    doReq();
}

void SLGMonstarMessage::showDrops(const Json& monster) {
    ColorLabel& base = ui_.put<ColorLabel>("monsterBaseAward");
    for (const StuffInfo& award : ComFunc::TidyAwardData(monster["base_drop"])) {
        // The icon is shrunk to stand within the line of text, followed by its amount.
        auto icon = make<ComStuffHead>(award);
        icon->setScale(0.35f);
        base.addSpriteWithComStuff(std::move(icon));
        base.addString(std::to_string(award.num_) + "  ", {}, 24);
    }
    std::vector<Json::Member> possible;
    // show_drop lists ids alone. Each gets the count 1 to fit the form TidyAwardData reads: the
    // ids 7 and 9 become 7: 1 and 9: 1.
    for (const Json& id : monster["show_drop"].items()) possible.push_back({id.toText(), 1});
    ui_.put<AwardListNode>("monsterDrop", ComFunc::TidyAwardData(Json::object(possible), AwardOrder::bestFirst),
                           AwardListNode::Params{.width = 420, .isShow = false, .force = true});
}

void SLGMonstarMessage::doReq() {
    const SLGData::RallyState state = map().getMarshalState(placeAt(cell_));
    const std::string leader = state.isMine ? user().uid_ : state.leader;
    // News come again and again while the dialog is open; the details are asked for only when the
    // leader isn't the one already held.
    if (!leader.empty() && leader_["uid"].toText() != leader)
        map().sendRequest(*this, Req::MainUserDetailMessage, {{"other_uid", leader}});
    updateUI();
}

void SLGMonstarMessage::updateUI() {
    if (!ui_) return;
    const SLGData::RallyState state = map().getMarshalState(placeAt(cell_));
    ui_.text("attackTime", getLanText("SLGmarTwo3", map().getMonsterDropTime(), MapRules::dropsADay));
    // Both are needed: leader_ keeps its details after a rally has ended, and a new rally has none
    // until the reply is in.
    const bool hasLeader = state.from && leader_["lv"].exists();
    ui_.show("headNode", hasLeader);
    ui_.text("noPersionTip", hasLeader ? "" : getLanText("SLGQuone4"));
    if (hasLeader) {
        ui_.keep<ComLeaderHead>("userNode").updateUI(PlayerHead::of(leader_));
        ui_.text("nameLabel", leader_["name"]);
    }
    // Where a rally already stands, the panel beside the dialog takes over from the button.
    ui_.show("togeherBtn", state.may && !state.from);
    showMuster(*this, ui_, rallyAgainst(placeAt(cell_)));
}

void SLGMonstarMessage::startRally() {
    const std::string time = ComFunc::getHourMinSec(map().settings().attack_muster_prepare_time).text();
    const std::string question = getLanText("SLGQuone2", MapActions::nameOf(placeAt(cell_)), time);
    open<TipNode>(*this, TipNode::okCancel(question, [this] {
        SLGScene* scene = SLGScene::current();
        if (!scene) return;
        // No attack of the day's is spent, as doMarshalAnd is called without saying so. It also
        // passes on an empty deck, hence the test below. The dialog may close while the heroes are
        // chosen, and then nothing is sent.
        scene->doMarshalAnd(whileAlive([this](const std::vector<std::string>& deck, Shown shown) {
            if (!deck.empty())
                map().sendRequest(*this, Req::slg_start_attack_muster,
                                  {{"target", cell_.key()}, {"deck", Json::array({deck.begin(), deck.end()})}}, shown);
        }));
    }));
}

void SLGMonstarMessage::cbRequest(Request request, const Json& reply) {
    if (request == Req::MainUserDetailMessage) {
        leader_ = reply;
        return updateUI();
    }
    // Members came or went, but the dialog stays open. What gets past this line has changed the
    // cell itself, so the map is redrawn and the dialog goes.
    if (request == Req::slg_join_attack_muster || request == Req::slg_withdraw_attack_muster) return doReq();
    if (SLGScene* scene = SLGScene::current()) scene->doRefresh();
    deleteMe();
}
