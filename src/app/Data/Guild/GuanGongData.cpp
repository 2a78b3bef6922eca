/*
 * Takes the donation counts and the ranking from guild replies, and shows the award of a donation.
 */
#include "app/Data/Guild/GuanGongData.h"

#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/Awards.h"
#include "app/Network/Replies.h"

void GuanGongData::Donations::update(const Json& record) {
    take(day_max_donate_times, record["day_max_donate_times"]);
    take(today_donate_times, record["today_donate_times"]);
}

GuanGongData::GuanGongData() {
    Replies& replies = the<Replies>();
    // A donation's reply is handled twice: here for the new counts, below for its award.
    replies.on(*this,
               {Req::GuildEnterGuild, Req::EditGuildNotice, Req::GuildEditApplyCondition, Req::GuildMyDonateSystem,
                Req::GuildMyDonate},
               [this](const Json& data) { setGuanGongInfo(data["guild"]); });
    replies.on(*this, {Req::GuildMyDonate}, [](const Json& data) { ComFunc::showAwardAlert(data["award_show"]); });
    replies.on(*this, {Req::GuildMyDonateTop}, [this](const Json& data) { setDonateOrderInfo(data["api_return"]); });
}

void GuanGongData::setGuanGongInfo(const Json& guild) {
    // Replies without this block leave the counts alone; otherwise a fresh object replaces them,
    // so no old count mixes in.
    if (guild["donate_system"].exists()) donations_ = taken<Donations>(guild["donate_system"]);
}
