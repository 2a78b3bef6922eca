#include "app/scenes/UI/Arena/ArenaChooseLayer.h"

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComLeaderHead.h"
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
    if (curCnt() >= getOpenDeck()) return save();
    open<TipNode>(*this, TipNode::okCancel(getLanText("FUChLayerTip1"), save));
}

void LeaderlessChooseLayer::initBottomDeck() {
    FightChooseLayer::initBottomDeck();
    comLeaderHead->visible = false;
}

WarlordsChooseLayer::WarlordsChooseLayer()
    : LeaderlessChooseLayer(
          {.dungeonType = DungeonType::Pvp, .heroCnt = Deck::slots, .isPvpDefend = true, .deckPrePos = -35}) {}

Deck WarlordsChooseLayer::getMyDeck() const {
    return the<WarlordsData>().getMyDefendDeck();
}

int WarlordsChooseLayer::getDefaultVPos() const {
    const Deck taken = lineUp();
    for (const int slot : {7, 4, 1, 8, 5, 2, 9, 6, 3})
        if (taken[slot].empty()) return slot;
    return 0;
}

void WarlordsChooseLayer::switchPos(Member& dragged, Point dropped) {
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
    if (curCnt() < warlordsGate.needHeroNum) return showToast(getLanText("Warlords4"));
    cbSetTeam(lineUp().toJson());
}

FuzionChooseLayer::FuzionChooseLayer(int team)
    : LeaderlessChooseLayer({.dungeonType = DungeonType::None, .heroCnt = 5, .deckPrePos = 490}),
      selectDeckIndex_(team) {}

Deck FuzionChooseLayer::getMyDeck() const {
    return the<FuzionData>().getMyDefendDeckByIndex(selectDeckIndex_);
}

void FuzionChooseLayer::initCardHeadState(ComHeroHead& head, const std::string& ucid) {
    FightChooseLayer::initCardHeadState(head, ucid);
    const std::optional<int> team = the<FuzionData>().getTeamId(ucid);
    if (!team || team == selectDeckIndex_) return;
    auto& badge = head.add<Sprite>(formatText("IMGUI/SLGRes/WallRes/wbTOn%d.png", *team));
    badge.name = formatText("inTeam%d", *team);
    head.setDark(true);
    head.onClick = {};
}

void FuzionChooseLayer::setDefendTeam() {
    if (curCnt() == 0) return showToast(getLanText("KillGTip1"));
    cbSetTeam(the<FuzionData>().defenceWith(selectDeckIndex_, lineUp()));
}
