/*
 * Holds the mails of the latest mail reply and answers questions about them. Five kinds of
 * request, from listing to claiming, share one handler that replaces the whole list, so nothing is
 * merged. The red point is separate state with its own handler and doesn't follow from the list.
 */
#include "app/Data/Social/EmailData.h"

#include <algorithm>

#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

namespace {

// Goes by the attached awards, not by `is_award`, so a claimed mail that still lists them isn't
// empty.
bool isEmpty(const EmailModule& mail) {
    return mail.awardList.empty();
}

}  // namespace

EmailData::EmailData() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::MailGetMails, Req::MailDelete, Req::MailDeleteAll, Req::MailGetAward, Req::MailGetAllAward},
               [this](const Json& data) { setAllEmailInfo(data["mails"]); });
    replies.onRedPoint(*this, "mails", [this](const Json& on) { setRedTip(on.toBool()); });
}

void EmailData::setAllEmailInfo(const Json& mails) {
    allEmailinfo_.clear();
    for (const Json& mail : mails.items())
        allEmailinfo_.push_back({.mail_id = mail["mail_id"].toText(),
                                 .title = mail["title"].toText(),
                                 .mail_from = mail["mail_from"].toText(),
                                 .text = mail["text"].toText(),
                                 .sendtime = ComFunc::getDateWithZone("%Y/%m/%d %H:%M", mail["sendtime"].toInt()),
                                 .left_time = mail["left_time"].toInt(),
                                 .is_award = mail["is_award"].toBool(),
                                 .awardList = ComFunc::getAwardData(mail["award"]),
                                 .fireworks = mail["fireworks"].toBool()});
}

bool EmailData::hasAwards() const {
    return !std::ranges::all_of(allEmailinfo_, isEmpty);
}

// Not the opposite of `hasAwards`: with one mail of each sort both are true, with no mails both
// are false.
bool EmailData::isNotAwardEmail() const {
    return std::ranges::any_of(allEmailinfo_, isEmpty);
}
