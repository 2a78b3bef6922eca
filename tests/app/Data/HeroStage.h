#pragma once

#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"
#include "app/TestStage.h"

// A logged-in stage whose tables of heroes and gear are small enough to reckon with by hand.
class HeroStage : public TestStage {
public:
    HeroStage();

    // Merges that block alone: `stage.block("weapon", R"({"w1": {"wid": "1_weapon"}})")`.
    void block(std::string_view name, std::string_view json);
    const CardModule& hero(std::string_view cid = "5_card") const {
        return the<CardData>().getAllUserCards().at(std::string(cid));
    }
    UserModule& user() const { return the<UserData>().getUserInfo(); }
    void closeAllFeatures() const { user().next_guide_step_ = 1; }
};

// One member of each object of a list.
template <class List, class Member>
std::vector<std::string> idsOf(const List& list, Member member) {
    std::vector<std::string> ids;
    for (const auto& object : list) ids.push_back(std::invoke(member, object));
    return ids;
}
