/*
 * Chooses between the result screen, which lists all awards at once, and the node that announces
 * them in turn. The JSON entrances turn their list into awards and end in the same overload, which
 * shows them over the running scene.
 */
#include "app/Common/Awards/AwardShowInstance.h"

#include <algorithm>

#include "app/Common/Awards/AwardShowNode.h"
#include "app/Common/Awards/PackOpenResult.h"
#include "app/Data/Rules/Awards.h"
#include "app/Openers/Awards.h"
#include "engine/scene/Director.h"

namespace {

bool wantsSequence(const StuffInfo& award) {
    return award.id_ == "statima" || AwardShowNode::isRevealed(award);
}

}  // namespace

void AwardShowInstance::packShowWard(const Json& awardList, Force force, Callback<> onClose) {
    // This tests the raw list, so an empty one shows nothing even when forced, and `onClose`
    // doesn't come. A list whose maps yield no awards still reaches the forced screen.
    if (!awardList.empty()) packShowWard(ComFunc::getAwardData(awardList), force, std::move(onClose));
}

void AwardShowInstance::packShowWard(std::vector<StuffInfo> awards, Force force, Callback<> onClose) {
    Scene& scene = the<Director>().running();
    if (force == Force::list) {
        open<PackOpenResult>(scene, std::move(awards)).onClose = [onClose](Changed) { onClose(); };
        return;
    }
    // This has to follow the forced list, which opens without awards too.
    if (awards.empty()) return;
    // One hero or one "statima" is enough to send the whole list through the sequence.
    if (force == Force::sequence || std::ranges::any_of(awards, wantsSequence))
        scene.content().add<AwardShowNode>(std::move(awards)).updateUI();
    else
        open<PackOpenResult>(scene, std::move(awards));
}

void AwardShowInstance::showWard(const Json& awardList) {
    packShowWard(awardList, Force::sequence);
}

bool AwardShowInstance::LISTNOTDO() {
    // Only direct children of the scene's content are looked at.
    return std::ranges::any_of(the<Director>().running().content().children(), [](Node* node) {
        return dynamic_cast<AwardShowNode*>(node) || dynamic_cast<PackOpenResult*>(node);
    });
}

void showAwardsAtOnce(const Json& awardList) {
    if (!awardList.empty()) AwardShowInstance::packShowWard(awardList, AwardShowInstance::Force::list);
}

void showAwardsFittingly(const Json& awardList) {
    AwardShowInstance::packShowWard(awardList);
}

void showAwardsOneByOne(const Json& awardList) {
    AwardShowInstance::showWard(awardList);
}
