#pragma once

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Callback.h"

// Shows the player what the server has just granted, over the running scene. An award list is a reply's "award_show".
//     the<Replies>().on(*this, {Req::MailGetAward}, [](const Json& data) {
//         AwardShowInstance::packShowWard(data["award_show"]);
//     });
namespace AwardShowInstance {

enum class Force {
    none,      // one by one when a hero or stamina is among them, else the list
    list,      // all at once on the result screen, also when there is nothing in its maps
    sequence,  // one by one
};

// An empty list shows nothing. `onClose` comes only when a forced list closes.
void packShowWard(const Json& awardList, Force = Force::none, Callback<> onClose = {});
void packShowWard(std::vector<StuffInfo> awards, Force = Force::none, Callback<> onClose = {});

void showWard(const Json& awardList);  // one by one

bool LISTNOTDO();  // awards are being shown on the running scene

}  // namespace AwardShowInstance
