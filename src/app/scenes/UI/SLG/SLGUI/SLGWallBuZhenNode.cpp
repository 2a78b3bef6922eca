/*
 * Shows the player's defence decks with the health and whereabouts of their heroes, and lets him
 * heal or rearrange them. The list itself holds only deck numbers; each drawing looks up heroes,
 * health and state anew. Healing and rearranging open their own dialogs, whose answers are sent as
 * requests, and each reply redraws the page.
 */
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/User.h"
#include "app/scenes/UI/SLG/SLGAddBloodNode.h"
#include "app/scenes/UI/SLG/SLGUI/WallPages.h"
#include "app/scenes/UI/SLG/SLGWallFightChooseLayer.h"

namespace {

SLGData& map() {
    return the<SLGData>();
}

std::vector<std::string> slotsOf(int number) {
    // Decks are numbered from 1 but stored from 0, so deck 3 is entry 2. A number of 0 would wrap
    // around to a huge index.
    const auto& deck = map().getDeTeam()[size_t(number - 1)];
    return {deck.begin(), deck.end()};
}

}  // namespace

void SLGWallBuZhenNode::initUI() {
    list_ = &ui_.grid("list", {1010, 150}, "CSB/SLG/SLGWallBuZhenCellNode.csb", decks_,
                      [this](const Ui& cell, int number) { showDeck(cell, number); });
    ui_.text("tip", getLanText("SLGEleveTip1", MapRules::restOfAHero / 3600));
}

void SLGWallBuZhenNode::updateUI() {
    decks_.clear();
    // The VIP level decides how many decks are open; the rest do not appear at all.
    for (int number = 1; number <= MapRules::openDefenceDecks(int(user().viplv_)); ++number) decks_.push_back(number);
    list_->refresh();
}

void SLGWallBuZhenNode::showDeck(const Ui& cell, int number) {
    cell.picture("wbTeamId", formatText("IMGUI/SLGRes/WallRes/wbTOff%d.png", number));
    double power = 0;
    bool needsHerbs = false;
    int shown = 0;
    for (const std::string& id : slotsOf(number)) {
        const CardModule* hero = the<CardData>().getAllUserCardsByUcid(id);
        // A hero the player does not have takes no place, so those after him close up: if the
        // second of three is missing, the third lands in `hero2`.
        if (!hero) continue;
        const std::string place = "hero" + std::to_string(++shown);
        const double health = map().getCardBoolBy(hero->cid_);
        cell.keep<ComHeroHead>(place).updateUI(hero).showBlood(health);
        const auto state = map().getCardState(hero->cid_);
        cell.show("away" + std::to_string(shown), state == EventLine::Kind::attack || state == EventLine::Kind::back);
        needsHerbs |= health < 1 && !state;  // only at home
        // A hurt hero counts in proportion to his health: 1000 at 0.5 adds 500.
        power += double(hero->attributes_.fightPower) * health;
    }
    // Cells are drawn repeatedly, so places left over must be emptied, or heroes of an earlier
    // drawing would remain. With two heroes shown this starts at `hero3`.
    for (int empty = shown + 1; empty <= MapRules::deckSize; ++empty) {
        cell.keep<ComHeroHead>("hero" + std::to_string(empty)).updateUI({});
        cell.show("away" + std::to_string(empty), false);
    }
    cell.text("fightPowerFlag", int64_t(power));
    cell.show("addBloodBtn", needsHerbs);
    cell.button("addBloodBtn", {.picture = "IMGUI/SLGRes/WallRes/wbAddBlood.png"}, [this, number] { heal(number); });
    cell.button("taozhenBtn", {anniu(2), getLanText("SLGJQTip6"), 35, Click::sure, 0.9f},
                [this, number] { adjust(number); });
}

void SLGWallBuZhenNode::heal(int number) {
    if (map().getMySGRes("herb") < 1) return showToast(getLanText("SLGNightTop5"));
    const std::vector<std::string> deck = slotsOf(number);
    // The answer comes later, so the callback holds its own copy of the deck, and any answer but
    // `heals` sends nothing.
    open<SLGAddBloodNode>(*this, deck, whileAlive([this, deck](SLGAddBloodNode::Answer answer) {
        if (answer == SLGAddBloodNode::Answer::heals)
            map().sendRequest(*this, Req::RestoreDeckHp, {{"deck", Json::array({deck.begin(), deck.end()})}});
    }));
}

void SLGWallBuZhenNode::adjust(int number) {
    open<SLGWallBuZDefChooseLayer>(*this, number, whileAlive([this](const SLGData::Decks& decks) {
        std::vector<Json::Member> written;
        // The chooser returns the whole set of decks, and all are sent, keyed by position: the
        // size before each insertion plus one gives "1", "2" and so on.
        for (const auto& deck : decks)
            written.push_back({std::to_string(written.size() + 1), Json::array({deck.begin(), deck.end()})});
        map().sendRequest(*this, Req::SlgSetDefendDecks, {{"decks", Json::object(written)}});
    }));
}

void SLGWallBuZhenNode::cbRequest(Request request, const Json&) {
    if (request == Req::RestoreDeckHp) showToast(getLanText("SLGNightTop4"));
    updateUI();
}
