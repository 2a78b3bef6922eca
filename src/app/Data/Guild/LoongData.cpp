/*
 * Holds the state of the guild raid as server replies bring it, and works out from it whether the
 * player may fight. The constructor subscribes to the replies; setLoongInfo and takeFight store
 * what they carry, and the queries below combine that with the guild level, the player and the
 * rule tables. Nothing here sends a request.
 */
#include "app/Data/Guild/LoongData.h"

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "rules/guild/DragonPulse.h"

namespace {

int guildLevel() {
    return the<LaborUnionData>().getMyUnInfo().lv;
}

}  // namespace

void LoongData::Monster::update(const Json& record) {
    take(pos, record["pos"]);
    take(loong_monster, record["loong_monster"]);
    take(loong_monster_type, record["loong_monster_type"]);
    take(state, record["state"]);
}

void LoongData::Pulse::update(const Json& system) {
    // The whole "loong_system" object comes in: the monsters lie under "loong", the player's own
    // numbers under "my_loong".
    take(left_jiangjun_times, system["loong"]["left_jiangjun_times"]);
    take(current_monster, system["loong"]["current_monster"]);
    const Json own = system["my_loong"];
    take(box_coin, own["50_box_coin"]);
    take(today_break_times, own["today_break_times"]);
    take(break_coin, own["break_coin"]);
    break_award = own["break_award"];
}

LoongData::LoongData() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::GuildGetLoongBox}, [this](const Json& data) { boxAward_ = data["award_show"]; });
    replies.on(*this,
               {Req::GuildEnterGuild, Req::EditGuildNotice, Req::GuildEditApplyCondition, Req::GuildMyLoongSystem,
                Req::GuildLoongBreak, Req::GuildGetLoongBox, Req::GuildSetLoongDeck, Req::GuildLoongFightStart,
                Req::GuildLoongClear},
               [this](const Json& data) { setLoongInfo(data["guild"]); });
    // GuildLoongClear is also in the list above. The two handlers write different fields, so
    // neither undoes the other's work.
    replies.on(*this, {Req::GuildLoongClear, Req::GuildLoongFightEnd}, [this](const Json& data) { takeFight(data); });
    replies.on(*this, {Req::GuildsLoongTop}, [this](const Json& data) { score_ = data["api_return"]; });
    replies.on(*this, {Req::SingleGuildLoongTop}, [this](const Json& data) { scoreDetail_ = data["api_return"]; });
}

void LoongData::takeFight(const Json& data) {
    hasBox_ = data["api_return"]["has_loong_box"].toBool();
    jifen_ = data["api_return"]["jifen"].toInt();
}

void LoongData::setLoongInfo(const Json& guild) {
    const Json system = guild["loong_system"];
    foughtToday_ = system["my_loong"]["today_fight_times"].toInt();
    if (!system.exists()) return;
    pulse_ = taken<Pulse>(system);
    // Without a saved raid deck the player starts from the deck that DungeonData holds now.
    deck_ = system["loong_deck"].empty() ? the<DungeonData>().getNowDeck() : Deck::of(system["loong_deck"]);
}

LoongData::Gate LoongData::isLoongOpen() {
    using DragonPulse::lowestPlayerLevel;
    // The guild is tested before the player, so someone who fails both reads the guild's message.
    if (guildLevel() < DragonPulse::lowestGuildLevel) return {.message = Language::getLanText("LabUnTipA2")};
    if (user().lv_ < lowestPlayerLevel) return {.message = Language::getLanText("LabUnTipE8", lowestPlayerLevel)};
    return {.open = true};
}

bool LoongData::isRaidHour() {
    return DragonPulse::isOpen(guildLevel(), ComFunc::getDateWithZone().hour);
}

int64_t LoongData::fightsLeft() const {
    // The table is keyed by the guild level as text. With 3 initial fights, 2 bought and 4 fought,
    // 3 + 2 - 4 leaves 1. The result is not clamped, so callers compare it with zero.
    const Json initial = the<DICT>().serverMainCfg["loong_init_times"][std::to_string(guildLevel())];
    return user().vipInfo_["buy_loong_times"].toInt() + initial.toInt() - foughtToday_;
}

bool LoongData::hasEnemiesLeft() const {
    // State 1 marks a monster that nobody fights yet.
    return pulse_.left_jiangjun_times > 0 || std::ranges::count(pulse_.current_monster, 1, &Monster::state) > 0;
}

bool LoongData::getLoongRed() const {
    return isLoongOpen().open && isRaidHour() && fightsLeft() > 0;
}
