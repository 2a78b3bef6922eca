/*
 * Stores the notices and picture ids that two replies bring, each reply replacing its own list.
 * Notices are kept whether or not their time has come, and are sifted by the server clock at the
 * moment someone asks.
 */
#include "app/Data/Social/NoticeData.h"

#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"
#include "engine/base/Services.h"

NoticeData::NoticeData() {
    the<Replies>().on(*this, {Req::KREQNotice}, [this](const Json& data) { setData(data); });
    the<Replies>().on(*this, {Req::MainPublicizePic}, [this](const Json& data) { setPicData(data); });
}

void NoticeData::setData(const Json& data) {
    notices_.clear();
    // Each entry is an object whose member names are the titles.
    for (const Json& entry : data["inside_notice"].items())
        for (const auto& [title, notice] : entry.members())
            notices_.push_back({.title = title,
                                .content = notice["content"].toText(),
                                .style = notice["style"].toText(),
                                .start_date = notice["start_date"].toInt(),
                                .end_date = notice["end_date"].toInt()});
}

std::vector<Notice> NoticeData::getInsideNoticeContent() const {
    const int64_t now = the<ServerClock>().getTimeStamp();
    std::vector<Notice> open = notices_;
    // The start belongs to the span, the end doesn't: with 100 to 200, a notice shows at 100 and
    // 199 but not at 200.
    std::erase_if(open, [now](const Notice& notice) { return now < notice.start_date || now >= notice.end_date; });
    return open;
}

void NoticeData::setPicData(const Json& data) {
    pictures_.clear();
    for (const Json& row : data["api_return"].items())
        if (row["pid"].exists()) pictures_.push_back(row["pid"].toText());
}
