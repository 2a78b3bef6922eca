#pragma once

#include <optional>

#include "app/Data/Player/UserModule.h"
#include "engine/base/Weak.h"

// The player's record, and what is player-wide beside it: the windows of timed events, what the host reports about
// its social and payment buttons, and the gates of this edition. The session owns it.
class UserData : public virtual Mortal {
public:
    UserData();

    static constexpr int SvipLevel = 16;  // shown as "SVIP" instead of a number
    std::optional<int> maxVipLevel;       // known once the tables are bound

    UserModule& getUserInfo() { return userInfo_; }
    const UserModule& getUserInfo() const { return userInfo_; }
    void setUserInfo(const Json& data) { userInfo_.update(data, maxVipLevel); }

    // Timed events by key, each with "start_time", "end_time" and fields of its own. Nothing keeps the last table.
    void setActiveTime(const Json& windows) { AATTData = windows.orElse(AATTData); }
    const Json& getActiveTime() const { return AATTData; }
    void closeWindow(std::string_view event);  // until the server sends the table again

    // Whether an event runs now: from its first second up to, but without, its last.
    bool checkBackAward() const { return isOpen("return"); }
    bool checkShowWuSheng() const { return isOpen("card_god"); }
    bool checkShowHappySky() const { return isOpen("open_server_happy"); }
    bool checkShowTimeCome() const { return isOpen("time"); }
    bool checkShowShopFashion() const { return getShowZQOnePointFour() && isOpen("normal_shop_fashion_open"); }
    bool checkLuckyWheel() const { return isOpen("lucky_wheel"); }
    bool checkLuckyGrid() const { return isOpen("lucky_grid"); }
    bool checkLottery() const { return isOpen("lottery"); }
    // The same with the time that is left, as seconds or as "49:05:00"; none while the event is closed.
    std::optional<int64_t> checkShowTimePray() const { return secondsLeft(AATTData["limit_gacha_open"]); }
    std::optional<int64_t> checkShowTimeZhaoCai() const { return secondsLeft(AATTData["jackpot"]); }
    std::optional<int64_t> checkShowTimeGroupBuy() const { return secondsLeft(AATTData["guild_groupon"]); }
    std::optional<std::string> checkShowMessageCome() const { return countdown("card_craft_open"); }
    std::optional<std::string> checkShowServerMessageCome() const { return countdown("card_craft2"); }

    // The kind of badge (1 or 2) while a feature such as "elite_dungeon" pays double.
    std::optional<int> checkDouble(std::string_view feature) const;

    // Screens tag features with a level; an edition shows those up to its `featureLevel`, and all that came with
    // version 1.4.
    static bool getShowFeaturesEN(int level);
    static constexpr bool getShowZQOnePointFour() { return true; }

    void setFBActionCount(int count) { fbActionCount_ = count; }
    int getFBActionCount() const { return fbActionCount_; }
    void setShowMorePayment(int mode) { showMorePayment_ = mode; }
    int getShowMorePayment() const { return showMorePayment_; }
    void setFBShow(int reported) { fbShow_ = reported != 0; }
    bool getFBShow() const { return fbShow_; }
    void setFiveStarShow(int reported) { fiveStarShow_ = reported != 0; }
    bool getFiveStarShow() const { return fiveStarShow_; }

private:
    static std::optional<int64_t> secondsLeft(const Json& window);
    bool isOpen(std::string_view event) const { return secondsLeft(AATTData[event]).has_value(); }
    std::optional<std::string> countdown(std::string_view event) const;

    UserModule userInfo_;
    Json AATTData = Json::object();
    int fbActionCount_ = 0;
    int showMorePayment_ = 0;
    bool fbShow_ = false;
    bool fiveStarShow_ = false;
};
