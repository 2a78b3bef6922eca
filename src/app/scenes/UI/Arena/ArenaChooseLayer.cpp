/*
 * Adapts the general team setup to the defence of each arena. The constructors set the parameters
 * that the base layer works with, and the save button goes through menuCallback to the class's own
 * setDefendTeam. That checks the number of heroes and hands the team to cbSetTeam as JSON.
 */
#include "app/scenes/UI/Arena/ArenaChooseLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Arena/FuzionData.h"
#include "app/Data/Arena/WarlordsData.h"
#include "app/Data/Heroes/CardData.h"

void ArenaChooseLayer::menuCallback(Button button) {
    if (button != saveTeam) return FightChooseLayer::menuCallback(button);
    MusicDirector::playUISure();
    setDefendTeam();
}

void PvpChooseLayer::setDefendTeam() {
    const auto save = [this] { cbSetTeam(lineUp().toJson()); };
    // A team with open places left is saved only after the player agrees.
    if (curCnt() >= getOpenDeck()) return save();
    open<TipNode>(*this, TipNode::okCancel(getLanText("FUChLayerTip1"), save));
}

// The base takes its parameters before this body runs, so a lambda called on the spot builds them.
WarlordsChooseLayer::WarlordsChooseLayer()
    : ArenaChooseLayer([] {
          auto params = Params::leaderless();
          params.dungeonType = DungeonType::Pvp;
          // emplace returns the stored value, so both fields get the same number.
          params.heroCnt = params.openPlaces.emplace(Deck::slots);
          params.deckPrePos = -35;
          params.fullTip = {};
          params.savedDeck = [] { return the<WarlordsData>().getMyDefendDeck(); };
          return params;
      }()) {}

int WarlordsChooseLayer::getDefaultVPos() const {
    const Deck taken = lineUp();
    // Tried in this order: with 7 and 4 taken the next hero goes to 1, and a full team gives 0.
    for (const int slot : {7, 4, 1, 8, 5, 2, 9, 6, 3})
        if (taken[slot].empty()) return slot;
    return 0;
}

void WarlordsChooseLayer::switchPos(Member& dragged, Point dropped) {
    // The strip follows positions, so it is rebuilt after the base has moved the hero.
    FightChooseLayer::switchPos(dragged, dropped);
    setBottomDeck();
}

void WarlordsChooseLayer::setBottomDeck() {
    std::vector<const CardModule*> byPosition;
    for (const std::string& ucid : lineUp()) byPosition.push_back(the<CardData>().getAllUserCardsByUcid(ucid));
    showStripHeads(byPosition);
    showTotals();
}

void WarlordsChooseLayer::setDefendTeam() {
    // Too few heroes are refused outright here, with no offer to save anyway.
    if (curCnt() < warlordsGate.needHeroNum) return showToast(getLanText("Warlords4"));
    cbSetTeam(lineUp().toJson());
}

FuzionChooseLayer::FuzionChooseLayer(int team)
    : ArenaChooseLayer([team] {
          auto params = Params::leaderless();
          params.dungeonType = DungeonType::None;
          params.fullTip = {};
          params.savedDeck = [team] { return the<FuzionData>().getMyDefendDeckByIndex(team); };
          params.markOf = [team](const CardModule& hero) -> Mark {
              const std::optional<int> other = the<FuzionData>().getTeamId(hero.ucid_);
              // Heroes of this team or of none stay unmarked. While team 1 is edited, one from
              // team 2 is blocked and gets the badge wbTOn2.png.
              if (!other || other == team) return {};
              return {.badge = formatText("IMGUI/SLGRes/WallRes/wbTOn%d.png", *other), .blocked = true};
          };
          return params;
      }()),
      selectDeckIndex_(team) {}

void FuzionChooseLayer::setDefendTeam() {
    // One hero is enough; only an empty team is refused.
    if (curCnt() == 0) return showToast(getLanText("KillGTip1"));
    cbSetTeam(the<FuzionData>().defenceWith(selectDeckIndex_, lineUp()));
}
