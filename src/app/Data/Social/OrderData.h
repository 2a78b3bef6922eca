#pragma once

#include <vector>

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Color.h"
#include "engine/base/Weak.h"

struct Leaderboard {
    struct Row {
        Json record;  // without the player's teams
        std::vector<StuffInfo> award;
    };

    std::vector<Row> top50;
    std::vector<StuffInfo> guild_award, sepcial_award;  // the boxes of the first row
    Json me;
    int64_t me_rank = -1;  // unranked
};

// Which leaderboards there are, the one that was fetched last, and how their buttons look. The session owns it.
class OrderData : public virtual Mortal {
public:
    struct Category {
        std::string name;  // "pvp", "strength", "guilds", "popular" or "who"
        std::vector<std::string> types;
    };

    // Pictures are named without their folder.
    static constexpr std::string_view folder = "IMGUI/MainCityRes/RecordAndOrderRes/";
    struct ButtonLook {
        std::string_view normal, selected;
        float height;
    };
    static constexpr ButtonLook categoryButton{"orderNormal.png", "orderSelect.png", 120};
    static constexpr ButtonLook typeButton{"orderSmallNormal.png", "orderSmallSelect.png", 64};
    struct CategoryIcons {
        std::string_view icon, labelOn, labelOff;
    };
    struct TypeLabel {
        std::string text = "Guilds";
        Color normal{85, 43, 0}, selected{255, 255, 255};
    };
    static CategoryIcons iconsOf(std::string_view category);  // of an unknown one: the arena's
    static TypeLabel labelOf(std::string_view type);

    OrderData();

    // Nothing keeps what is held.
    void setListInfo(const Json& tops);
    const std::vector<Category>& getListInfo() const { return categories_; }
    void setSingleInfo(const Json& board);
    const Leaderboard& getSingleInfo() const { return board_; }

private:
    std::vector<Category> categories_;
    Leaderboard board_;
};
