#pragma once

#include "engine/base/Weak.h"
#include "rules/Stats.h"

// The titles that the player has won or may win. The session owns it.
class TitleData : public virtual Mortal {
public:
    TitleData();

    // Lists of titles under "gift", "guild", "pvp" and "vip", and the player's "heroism". Nothing keeps the last
    // record.
    void setAllInfo(const Json& record) { info_ = record.orElse(info_); }
    const Json& getAllInfo() const { return info_; }
    Json getInfoByType(std::string_view key) const { return info_[key].orElse(Json::object()); }

    static MainStats getAddInfo();  // of the title in use

private:
    Json info_ = Json::object();
};
