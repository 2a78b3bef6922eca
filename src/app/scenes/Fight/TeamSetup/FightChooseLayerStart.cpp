/*
 * Turns the team chosen on the setup screen into a stored deck and a fight request, then moves on
 * to the battle. The fight button leads, through a question if places are left open, to
 * saveAndStartFight(), which stores the deck, picks the request for the mode and hands it to
 * start(). cbRequest() then builds the battle scene and enterBattle() pushes it over this hidden
 * layer. That sets bEnterDungeon, which blocks another start and tells onEnter() that the player
 * is back from a battle.
 */
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Openers.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "app/scenes/MainScene.h"

std::string FightChooseLayer::roomId() const {
    return params_.roomCfg["idStr"].orElse(params_.roomCfg["room_id"]).toText();
}

Deck FightChooseLayer::getMyDeck() const {
    // The order is a priority: a deck supplied by the opener wins over the first-31 deck, and the
    // stored arena deck is read only when neither applies.
    if (params_.savedDeck) return params_.savedDeck();
    if (getBFirst31()) return getFist31Deck();
    return the<DungeonData>().getMyDeck(params_.isPvpDefend ? ArenaDeck::defence : ArenaDeck::attack);
}

// Nobody is missed when all of the player's heroes are in it.
bool FightChooseLayer::getBDeckNotFull() const {
    // With 6 open places and 4 listed heroes the bound is 4, so a count of 3 asks and a count of 4
    // does not. A player still flagged newbie_ is not asked at all.
    return params_.asksIfNotFull && curCnt() < std::min(getOpenDeck(), int(listHeadArr.size())) &&
           !the<UserData>().getUserInfo().newbie_;
}

void FightChooseLayer::menuCallback(Button button) {
    if (button == back) return closeWithSound();
    if (button == restraintHelp)
        return showLine(*this, "CSB/BattleField/RestraintTip.csb", getLanText("FUChLayerTip2"));
    if (button != fight) return;
    MusicDirector::playUIEffect("leiguBtn");
    if (!getBDeckNotFull()) return saveAndStartFight();
    open<TipNode>(*this, TipNode::okCancel(getLanText("FUChLayerTip1"), [this] { saveAndStartFight(); }));
}

void FightChooseLayer::saveBattleDeck() {
    DungeonData& dungeon = the<DungeonData>();
    dungeon.setAllCidArr();
    // The leader's member id is only the marker Deck::leader, so the figure id for his current
    // fashion is recorded in its place.
    for (const Member& member : deckArr)
        dungeon.addToAllCidArr(member.id == Deck::leader ? HFunc::getMyLeaderAnimIdByFashion() : member.id);
    dungeon.setAllNowDeck(lineUp());
    dungeon.setPre31Deck({});
}

// Returns the deck that goes into the request, which in the first-31 case is not the lineup on the
// screen.
Deck FightChooseLayer::saveDeck() {
    DungeonData& dungeon = the<DungeonData>();
    const Deck stored = dungeon.getMyDeck();
    // Tests whether an index is present, not its value, so opponent 0 takes this branch too.
    if (params_.pvpIndex) {
        saveBattleDeck();
        dungeon.clearNowDeck();
        OtherModes::setArenaAttackDeck(lineUp());
    } else if (params_.dungeonType == DungeonType::Acheron) {
        saveBattleDeck();
        OtherModes::setAcheronDeck(lineUp());
    } else if (getBFirst31()) {
        // The server hears of the player's own deck, which also stays the saved one.
        saveBattleDeck();
        Deck own;
        for (int slot = 1; slot <= Deck::slots; ++slot) own[slot] = stored[slot] == "19_card" ? "" : stored[slot];
        // Must come after saveBattleDeck(), which resets this deck to an empty one.
        dungeon.setPre31Deck(own);
        return own;
    } else {
        // Cleared first, since the loop writes just the slots in use and a hero dropped from the
        // team would otherwise keep his old slot.
        dungeon.clearMyDeck();
        for (const Member& member : deckArr) dungeon.setMyDeck(member.id, member.slot);
        saveBattleDeck();
    }
    return lineUp();
}

void FightChooseLayer::saveAndStartFight() {
    if (starting() || bEnterDungeon) return;
    if (lineUp().empty()) return showToast(getLanText(params_.emptyTip));
    // An opener with its own request keeps the lineup for this battle only: saveDeck() is skipped,
    // so the player's stored decks stay as they were.
    if (const auto& own = params_.start) {
        saveBattleDeck();
        the<DungeonData>().setFightType(own->fightType);
        return start(own->request, own->data.with("card_deck", lineUp().toJson()));
    }
    const Json deck = saveDeck().toJson();
    if (params_.pvpIndex) return start(Req::PvpStartFight, {{"opp_index", *params_.pvpIndex}, {"attack_deck", deck}});

    DungeonData& dungeon = the<DungeonData>();
    using enum DungeonType;
    switch (params_.dungeonType) {
    case Normal:
        dungeon.setFightType(FightType(params_.roomCfg["fight_type"].toInt(1)));
        return start(Req::DungeonStart, {{"card_deck", deck}, {"room_id", roomId()}});
    case Friend:
        OtherModes::setDuelledFriend(params_.frUid);
        return start(Req::FriendFightStart, {{"other_uid", params_.frUid}, {"card_deck", deck}});
    case Acheron:
        dungeon.setFightType(FightType::Defend);
        return start(Req::DungeonSpecialStart, {{"card_deck", deck}, {"room_id", params_.roomCfg["myRoodid"]}});
    case GodWeapon:
    case Warcraft:
        dungeon.setFightType(FightType::Normal);
        return start(params_.dungeonType == Warcraft ? Req::DungeonSpecialStart : Req::GodPalceFightStart,
                     params_.reqData.with("card_deck", deck), {params_.reqData["sneedCoin"].toInt()});
    default: return;
    }
}

void FightChooseLayer::start(Request request, const Json& data, Shown shown) {
    // The request is noted only once send() has taken it, so a refused send does not count as a
    // start.
    if (!starting() && send(request, data, shown)) startRequest_ = request;
}

void FightChooseLayer::cbRequest(Request, const Json&) {
    if (params_.roomCfg.exists() && params_.dungeonType != DungeonType::GodWeapon)
        the<DungeonData>().setCurRoomId(
            params_.dungeonType == DungeonType::Acheron ? params_.roomCfg["myRoodid"].toText() : roomId());
    if (bEnterDungeon) return;
    Owned<Scene> battle = makeFightScene();
    if (params_.start) {
        // The cast is to a reference, so a scene that is not a FightScene throws std::bad_cast
        // here instead of giving null.
        if (params_.start->bfBuffId) dynamic_cast<FightScene&>(*battle).setBFBuffId(*params_.start->bfBuffId);
        the<FightDirector>().bForbidNewHeroTint = !params_.start->introducesBosses;
    }
    enterBattle(std::move(battle));
}

void FightChooseLayer::enterBattle(Owned<Scene> battle) {
    bEnterDungeon = true;
    the<Director>().push(std::move(battle));
    visible = false;
    markChanged();
}

// Does nothing on the first entry. After a battle the layer removes itself if no jump is pending;
// otherwise it pops a scene that is not the main one, or closes the screen that opened it.
void FightChooseLayer::onEnter() {
    if (!bEnterDungeon) return;
    JumpFunc& jump = the<JumpFunc>();
    if (!jump.willJump() && !jump.getBPassDungeon()) {
        after(0.02, [this] { deleteMe(); });
        return;
    }
    if (Scene& scene = the<Director>().running(); !dynamic_cast<MainScene*>(&scene)) {
        the<Director>().pop(scene);
        return jump.setBPassDungeon(false);
    }
    after(0.1, [this] {
        CLayerBase* opener = this;
        // Climbs to the nearest CLayerBase above and stops there. If there is none, opener is
        // still this layer, which then deletes itself.
        for (Node* above = parent(); above && opener == this; above = above->parent())
            if (auto* screen = dynamic_cast<CLayerBase*>(above)) opener = screen;
        opener->deleteMe();
    });
}
