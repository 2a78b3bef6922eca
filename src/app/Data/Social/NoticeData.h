#pragma once

#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Weak.h"

struct Notice {
    std::string title;
    std::string content;  // in markup
    std::string style;
    int64_t start_date = 0, end_date = 0;  // in server time
};

// What the notice board shows: notices, each for its time, and publicity pictures. The session owns it.
class NoticeData : public virtual Mortal {
public:
    NoticeData();

    void setData(const Json& data);
    std::vector<Notice> getInsideNoticeContent() const;  // those that are open now
    void setPicData(const Json& data);
    const std::vector<std::string>& getPicData() const { return pictures_; }  // their ids

private:
    std::vector<Notice> notices_;
    std::vector<std::string> pictures_;
};
