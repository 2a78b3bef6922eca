#pragma once

#include <map>
#include <vector>

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Json.h"
#include "engine/base/Weak.h"

// The guild's red packets and the player's own grabs. The session owns it.
class RedBagData : public virtual Mortal {
public:
    struct Envelope {
        void update(const Json& record);
        bool canGrab(std::string_view uid) const { return restNum > 0 && !records[uid].exists(); }

        std::string redId, red_type, username;
        int64_t total_red_nums = 0, restNum = 0, time = 0;
        Json records;  // who has grabbed, by uid
    };
    struct Grab {
        void update(const Json& record);

        std::vector<StuffInfo> awardData;
        Json record;
    };

    RedBagData();

    void setRedBagInfo(const Json& guild);  // from "envelope_system" and "red_envelope"; neither keeps all
    const std::vector<Envelope>& getRedEnvelope() const { return envelopes_; }  // the latest first
    const Envelope* envelope(std::string_view redId) const;
    const std::vector<Grab>& getMyRedEnvelope() const { return grabs_; }

    int64_t sentToday() const { return sentToday_; }

    void setMyRedEnvelopeRed(bool red) { red_ = red; }
    bool getMyRedEnvelopeRed() const { return red_; }

private:
    std::vector<Envelope> envelopes_;
    std::vector<Grab> grabs_;
    int64_t sentToday_ = 0;
    bool red_ = false;
};
