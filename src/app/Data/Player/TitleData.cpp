/*
 * Keeps the latest title lists from the server and looks up the bonus of the title in use afresh
 * at each call.
 */
#include "app/Data/Player/TitleData.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

TitleData::TitleData() {
    the<Replies>().on(*this, {Req::MainEnterTitle}, [this](const Json& data) { setAllInfo(data["api_return"]); });
}

MainStats TitleData::getAddInfo() {
    return MainStats::of(the<DICT>().serverTitleCfg[the<UserData>().getUserInfo().use_title_]["offer"], "");
}
