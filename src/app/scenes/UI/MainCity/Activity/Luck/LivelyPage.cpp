/*
 * Looks for news of the event every 20 seconds, except while busy_ is set. A page calls
 * enableBtn(false) once its request has gone out and enableBtn(true) when the run is over; a
 * refusal does the latter by itself.
 */
#include "app/scenes/UI/MainCity/Activity/Luck/LivelyPage.h"

#include "app/Common/Hub/ActivityTitleBar.h"
#include "app/Common/Lists/RecordList.h"

namespace {

constexpr double secondsBetweenLooks = 20;

}  // namespace

void LivelyPage::initUI() {
    Node& record = ui_.get("record");
    record_ = &record.add<RecordList>(record.size);
    every(secondsBetweenLooks, [this] {
        if (!busy_ && !entry_.myId.empty()) send(Req::ActiveHaveALook, {{"award_type", entry_.myId}});
    });
}

void LivelyPage::showEntry() {
    ui_.keep<ActivityTitleBar>("titleBar").show(entry_);
    record_->setLines(entry_.record);
}

void LivelyPage::cbRequest(Request request, const Json&) {
    // A look sent before the tap may be answered during the run, and a refresh then could give the
    // result away.
    if (request == Req::ActiveHaveALook && !busy_) host_.updateActivity();
}

StandardButton& LivelyPage::addButton(std::string_view path, const ButtonLook& look, Callback<> onClick) {
    return *buttons_.emplace_back(&ui_.button(path, look, std::move(onClick)));
}

void LivelyPage::enableBtn(bool enabled) {
    busy_ = !enabled;
    for (StandardButton* button : buttons_) button->setBtnDisable(busy_);
}
