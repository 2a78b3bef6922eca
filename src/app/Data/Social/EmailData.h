#pragma once

#include <string>
#include <vector>

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Json.h"
#include "engine/base/Weak.h"

struct EmailModule {
    std::string mail_id, title, mail_from, text;
    std::string sendtime;              // "2026/03/01 21:00"
    int64_t left_time = 0;             // seconds, when the list came
    bool is_award = false;             // it holds something that was not claimed yet...
    std::vector<StuffInfo> awardList;  // ...this
    bool fireworks = false;            // when it is claimed
};

// The player's mails, as the latest reply listed them. The session owns it.
class EmailData : public virtual Mortal {
public:
    EmailData();

    void setAllEmailInfo(const Json& mails);
    const std::vector<EmailModule>& getAllEmailInfo() const { return allEmailinfo_; }
    bool hasAwards() const;
    bool isNotAwardEmail() const;  // one of them holds nothing

    void setRedTip(bool on) { redTip_ = on; }
    bool getRedTip() const { return redTip_; }

private:
    std::vector<EmailModule> allEmailinfo_;
    bool redTip_ = false;
};
