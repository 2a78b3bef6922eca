#include "app/scenes/UI/MainCity/Award/AwardLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityAwardData.h"
#include "app/Network/Replies.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/Award/AwardKinds.h"
#include "app/scenes/UI/MainCity/Award/AwardList.h"

void AwardLayer::initUI() {
    loadCsbFile("CSB/MainCity/Award/AwardLayer.csb");
    addCloseButton(ui_.get("closeNode"));
    list_ = &ui_.get("entries").add<AwardList>();
    list_->onSelect = [this](int index) { showEntry(the<ActivityAwardData>().getAllActivityInfo()[index]); };
    // These change the lists behind the hub's back: a new day, and a meal whose page was left before its reply.
    the<Replies>().on(*this, {Req::NewDayInfo, Req::BuyGetStamimaFree}, [this](const Json&) {
        if (!keyid_.empty()) after(0, [this] { updateActivity(); });
    });
    send(Req::ActiveGetUsualActiveInfo);
}

void AwardLayer::cbRequest(Request request, const Json&) {
    updateActivity();
    if (request == Req::ActiveBuyGrowthFund) showToast(getLanText("ActivityTip1"));
}

// A guide on its way to the first page finds none.
void AwardLayer::cbRefused(Request) {
    if (!page_) NewbieDialog::removeOpenTouch();
}

void AwardLayer::updateActivity() {
    if (select_.empty()) return list_->updateUI();
    list_->updateUI(the<ActivityAwardData>().getActivityIndex(std::exchange(select_, {})));
}

void AwardLayer::showEntry(const ActivityEntry& entry) {
    if (std::exchange(keyid_, entry.myId) == entry.myId) {
        if (page_) page_->updateUI(entry);
        return;
    }
    const AwardKind& kind = AwardKind::of(entry.myId);
    ui_.text("activityName", kind.title == AwardKind::Title::entry ? entry.myNameNew : "");
    ui_.show("avOneTitleBg", kind.title != AwardKind::Title::none);

    Node& holder = ui_.get("page");
    holder.removeChildren();
    if (!kind.makePage) return;
    page_ = holder.add(kind.makePage(*this));
    page_->after(0.1, [this] {
        if (const ActivityEntry* fresh = the<ActivityAwardData>().getAllActivityInfoById(keyid_))
            page_->updateUI(*fresh);
    });
}

void AwardLayer::requestToGetAward(const Claim& claim) {
    const Json replenish = claim.replenish ? Json(true) : Json();
    send(Req::ActiveGetUsualAward,
         {{"award_type", claim.award_type}, {"award_id", claim.award_id}, {"replenish", replenish}});
}

void AwardLayer::leave() {
    onClose = {};
    deleteMe();
}
