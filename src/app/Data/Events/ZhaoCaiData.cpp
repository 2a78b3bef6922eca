/*
 * Keeps the jackpot current from replies: a roll brings a fresh record and its winnings, read as
 * the coins of the first award, while an info request brings only the record.
 */
#include "app/Data/Events/ZhaoCaiData.h"

#include "app/Network/Replies.h"
#include "engine/base/Services.h"

ZhaoCaiData::ZhaoCaiData() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::ActiveGetJackpotInfo, Req::ActiveRollJackpot},
               [this](const Json& data) { setInfo(data["jackpot"]); });
    replies.on(*this, {Req::ActiveRollJackpot},
               [this](const Json& data) { setResultInfo(data["award_show"][0]["coin"].toInt()); });
    replies.onRedPoint(*this, "jackpot", [this](const Json& on) { setRed(on.toBool()); });
}
