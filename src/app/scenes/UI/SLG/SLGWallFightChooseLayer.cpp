/*
 * Provides two choosers of heroes on top of FightChooseLayer, one for a march and one for a
 * defence deck. Both give the base class Params whose callbacks ask SLGData for health, badges and
 * who is blocked. A march passes the checks in saveAndStartFight, which may stop to sell a march
 * or to heal; cbRequest then takes it up again, and depart ends it. The defence chooser puts its
 * deck into a copy of the city's decks and hands that to its opener.
 */
#include "app/scenes/UI/SLG/SLGWallFightChooseLayer.h"

#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Purchases.h"
#include "app/scenes/UI/SLG/MapFeatures.h"
#include "app/scenes/UI/SLG/SLGAddBloodNode.h"

namespace {

// Serves the message alone; whether a march is free is decided by the count in hasFreeMarch.
constexpr int64_t secondMarchLv = 45;
constexpr Point badgePlace{0, 0};

SLGData& map() {
    return the<SLGData>();
}

FightChooseLayer::Params settings(std::string mainButton) {
    auto params = FightChooseLayer::Params::leaderless();
    params.openPlaces = MapRules::deckSize;
    params.mainButton = std::move(mainButton);
    params.powerByHealth = true;
    return params;
}

// States other than liveIn and back share the badge for moving.
const char* badgeOf(EventLine::Kind state) {
    switch (state) {
    case EventLine::Kind::liveIn: return "IMGUI/SLGRes/WallRes/czDef.png";
    case EventLine::Kind::back: return "IMGUI/SLGRes/WallRes/czBack.png";
    default: return "IMGUI/SLGRes/WallRes/czMove.png";
    }
}

// Drops the empty places and keeps the order: "7", "", "9" becomes "7", "9".
std::vector<std::string> idsOf(const Deck& deck) {
    std::vector<std::string> ids;
    std::ranges::copy_if(deck, std::back_inserter(ids), [](const std::string& id) { return !id.empty(); });
    return ids;
}

}  // namespace

CLayerBase* FromMap::marchDeck(Node& screen, int64_t leastPower, Chosen chosen) {
    return &open<SLGWallFightChooseLayer>(screen, leastPower, std::move(chosen));
}

// ---- A march ----

SLGWallFightChooseLayer::SLGWallFightChooseLayer(int64_t leastPower, Chosen chosen)
    : FightChooseLayer([] {
          // This runs before power_ and chosen_ are constructed, so the params draw on SLGData and
          // on no member of this class.
          auto params = settings("chuzheng");
          params.savedDeck = [] { return Deck(); };
          params.markOf = [](const CardModule& hero) -> Mark {
              Mark mark{.health = map().getCardBoolBy(hero.cid_)};
              // A hero with a state is busy, gets the badge for it and can't be chosen; one
              // without a state is free.
              if (const auto state = map().getCardState(hero.cid_)) {
                  mark.badge = badgeOf(*state);
                  mark.badgeAt = badgePlace;
                  mark.blocked = true;
              }
              return mark;
          };
          return params;
      }()),
      power_(leastPower),
      chosen_(std::move(chosen)) {}

void SLGWallFightChooseLayer::saveAndStartFight() {
    // A tap during a purchase or a healing is ignored, or it could send the same request twice.
    if (isSending(Req::SlgBuyMaxEvent) || isSending(Req::RestoreDeckHp)) return;
    // A least power of 0 or below sets no limit. Otherwise the deck must exceed it: with 5000
    // asked, exactly 5000 is refused.
    if (power_ > 0 && totalPower <= power_) return showToast(getLanText("SLGSOneTip2"));
    const std::vector<std::string> deck = idsOf(lineUp());
    if (deck.empty()) return showToast(getLanText(params_.emptyTip));

    const auto healthOf = [](const std::string& cid) { return map().getCardBoolBy(cid); };
    // Health of 1 is full and 0 means unable to fight. A deck with 0 and 0.4 is wounded yet can
    // stand; one with just zeros needs herbs to go on.
    const bool isWounded = std::ranges::any_of(deck, [&](const std::string& cid) { return healthOf(cid) < 1; });
    const bool canStand = std::ranges::any_of(deck, [&](const std::string& cid) { return healthOf(cid) > 0; });
    const bool heals = isWounded && map().getMySGRes("herb") > 0;
    if (!canStand && !heals) return showToast(getLanText("SLGSecTop9"));
    if (!hasFreeMarch()) return;  // sells one, so all else is in order by now
    // Also runs when healing is refused, so it has to test canStand: a deck that came this far on
    // its herbs alone gets the message and stays.
    const auto march = [this, deck, canStand] { canStand ? depart(deck) : showToast(getLanText("SLGSecTop9")); };
    if (!heals) return march();
    open<SLGAddBloodNode>(*this, deck, whileAlive([this, deck, march](SLGAddBloodNode::Answer answer) {
        if (answer == SLGAddBloodNode::Answer::refused) march();
        if (answer == SLGAddBloodNode::Answer::heals)
            map().sendRequest(*this, Req::RestoreDeckHp, {{"deck", Json::array({deck.begin(), deck.end()})}});
    }));
}

// True if a march is free already. An offer to buy one returns false, and the march goes on from
// cbRequest once the purchase is answered.
bool SLGWallFightChooseLayer::hasFreeMarch() {
    if (map().getMyEventData().free > 0) return true;
    const Quote quote = ComFunc::getNeedCoinByVipTimeByTime("buy_slg_max_event", "buy_slg_event_coin", 1);
    if (quote.left() > 0) {
        // The quote is captured, so the price paid is the one in the question.
        open<TipNode>(*this, TipNode::okCancel(getLanText("SLGFiveTop1", quote.price, quote.left()), [this, quote] {
            pay(*this, {.price = quote.price, .then = [this](Shown shown) {
                            map().sendRequest(*this, Req::SlgBuyMaxEvent, {{"cnt", 1}}, shown);
                        }});
        }));
        return false;
    }
    // Nothing is left to buy, so the player is told why: first what a further level would add,
    // else the level he lacks, else a plain refusal.
    if (const auto gain = ComFunc::getNNextHaveTimes("buy_slg_max_event"))
        showToast(getLanText("SLGTenTop8", gain->level, gain->extra));
    else if (user().lv_ < secondMarchLv)
        showToast(getLanText("SLGEleveTip5", secondMarchLv));
    else
        showToast(getLanText("SLGFiveTop2"));
    return false;
}

void SLGWallFightChooseLayer::cbRequest(Request request, const Json&) {
    // Starts the checks over, as the player may have changed the line-up or heroes may have left
    // in the meantime.
    if (request == Req::SlgBuyMaxEvent) saveAndStartFight();
    if (request != Req::RestoreDeckHp) return;
    std::vector<std::string> deck;
    // Takes the deck from the request and not from the line-up, so those who march are those who
    // were healed.
    for (const Json& cid : sent()["deck"].items()) deck.push_back(cid.toText());
    depart(deck);
}

void SLGWallFightChooseLayer::depart(const std::vector<std::string>& deck) {
    // Must be stored before the layer closes, because tellOpener passes deck_ on. It stays empty
    // if the player closes without a choice.
    deck_ = deck;
    deleteMe();
}

// ---- The defence ----

SLGWallBuZDefChooseLayer::SLGWallBuZDefChooseLayer(int idx, Callback<const SLGData::Decks&> onSave)
    : FightChooseLayer([idx] {
          // Works with the captured parameter, as idx_ isn't set while the base class is being
          // constructed.
          auto params = settings("baocun");
          params.savedDeck = [idx] {
              Deck deck;
              const auto& heroes = map().getDeTeam()[size_t(idx - 1)];
              // Places in a Deck count from 1, those in the saved team from 0: heroes[0] goes to
              // place 1.
              for (size_t i = 0; i < heroes.size(); ++i) deck[int(i) + 1] = heroes[i];
              return deck;
          };
          params.markOf = [idx](const CardModule& hero) -> Mark {
              Mark mark{.health = map().getCardBoolBy(hero.cid_)};
              // Heroes of another deck are blocked and show its number. Those of this deck stay
              // free, so they can be taken out and put back.
              if (const int other = map().getTeamId(hero.ucid_); other > 0 && other != idx) {
                  mark.badge = formatText("IMGUI/SLGRes/WallRes/wbTOn%d.png", other);
                  mark.badgeAt = badgePlace;
                  mark.blocked = true;
              }
              return mark;
          };
          return params;
      }()),
      idx_(idx),
      onSave_(std::move(onSave)) {}

void SLGWallBuZDefChooseLayer::menuCallback(Button button) {
    if (button != saveTeam) return FightChooseLayer::menuCallback(button);
    MusicDirector::playUISure();
    SLGData::Decks decks = map().getDeTeam();
    auto& mine = decks[size_t(idx_ - 1)];
    // Emptied first, or a shorter line-up would leave old heroes behind it: after going from five
    // to three, the last two places must be empty.
    mine = {};
    std::ranges::copy(idsOf(lineUp()), mine.begin());
    deleteMe();
    onSave_(decks);
}
