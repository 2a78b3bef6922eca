#pragma once

#include <algorithm>

#include "engine/base/Json.h"

// What players send each other, by its row of "giftsconfig": ids 1 to 3 are gifts, 4 to 6 are eggs.
class SocialGift {
public:
    static constexpr int kinds = 6, flower = 3, firstEgg = 4;
    static constexpr int freeFlowerVip = 7;

    struct Sender {
        int vipLv = 0;
        int64_t left_gift_times = 0;
        bool has_send_free_flower = false;
    };
    struct Price {
        std::string_view stuffId;
        int64_t count = 0;
    };

    SocialGift(int id, Json row) : id_(id), row_(std::move(row)) {}

    int id() const { return id_; }
    bool isEgg() const { return id_ >= firstEgg; }
    std::string name() const { return row_["name"].toText(); }
    int tier() const { return (id_ - 1) % 3 + 1; }
    int64_t needVip() const { return row_["need_vip"].toInt(); }

    // One flower a day costs the keenest nothing.
    bool isFreeFor(const Sender& sender) const {
        return id_ == flower && sender.vipLv >= freeFlowerVip && !sender.has_send_free_flower;
    }
    Price priceFor(const Sender& sender) const {
        const Json cost = row_["send_cost"];
        const std::string_view stuffId = cost["gold"].exists() ? "gold" : "coin";
        return {stuffId, isFreeFor(sender) ? 0 : cost[stuffId].toInt()};
    }

    // A gift brings its sender something only while he has sends left that day, and once for each player. Beyond that
    // only the flower can be sent. `canSend` is whether that player's turn is still to come.
    bool yieldsTo(const Sender& sender, bool canSend) const {
        return !isEgg() && canSend && sender.left_gift_times > 0;
    }
    bool isOfferedTo(const Sender& sender, bool canSend) const {
        return isEgg() || id_ == flower || yieldsTo(sender, canSend);
    }
    int64_t stamina() const { return row_["send_produce"]["stamina"].toInt(); }
    int64_t heroism() const { return row_["send_produce"]["heroism"].toInt(); }

    // The popularity of the player who gets it never falls below 0.
    int64_t popularityLost() const { return row_["get_cost"]["popular"].toInt(); }
    int64_t popularityAfter(int64_t popular) const {
        return std::max<int64_t>(0, popular + (isEgg() ? -popularityLost() : heroism()));
    }

private:
    int id_;
    Json row_;
};
