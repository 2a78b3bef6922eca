#pragma once

#include <vector>

#include "app/Data/Rules/StuffInfo.h"

class Replies;

// Award maps, {"gold": 500, "19_card_patch": 5}, and lists of them, made ready to be shown. Costs are written alike.
enum class AwardOrder { asWritten, bestFirst };
enum class AwardWording { ordinary, redPacket };

namespace ComFunc {

// One entry. Its `num_` is the count, its `myNum_` what the player owns. An unknown id keeps its `myId_` and count.
StuffInfo getAwardInfo(const StuffCount&);
// The entries of one map.
std::vector<StuffInfo> TidyAwardData(const Json& awardMap, AwardOrder = AwardOrder::asWritten);
// The same: a `StuffInfo` never shares anything with a store.
inline std::vector<StuffInfo> NotCloneTidyAwardData(const Json& awardMap, AwardOrder order = AwardOrder::asWritten) {
    return TidyAwardData(awardMap, order);
}
// The entries of a list of maps, one map after the other; each map is ordered by itself.
std::vector<StuffInfo> getAwardData(const Json& awardList, AwardOrder = AwardOrder::asWritten);

// "Goldx500,Zhao Yun Shardx2".
std::string awardText(const Json& awardList);

// A toast for each entry that is above 0, one after the other for as long as the running scene lasts.
void showAwardAlert(const Json& awardList, AwardWording = AwardWording::ordinary);

}  // namespace ComFunc

// Has the replies toast their awards where that is all they do before the merge. A request that also has a branch in
// a store toasts there.
void toastAwardsOf(Replies&);
