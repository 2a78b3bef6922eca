#pragma once

#include <optional>
#include <string>
#include <utility>
#include <variant>

#include "CommDef.h"
#include "engine/base/WeakCallback.h"

// A shortcut under way from one screen to another, across scenes: into the campaign room that drops an item, or from a
// lost battle to a growth screen. The session keeps it, `the<JumpFunc>()`; the screens on the way read and clear it.
class JumpFunc {
public:
    using JumpType = std::variant<std::string /*room id*/, enJumpType>;

    // Opens the campaign map at a room to farm `count` of an item, unless the room is locked. With a `returnLabel`,
    // the sweep result's button reads so and leads back.
    void jumpToDungeon(std::string roomId, int64_t count = 0, std::optional<std::string> returnLabel = {},
                       std::optional<std::string> farmedId = {});
    void resetJumpDungeon();  // forgets the label, the item and the elite side

    void setJumpType(JumpType type) { curJumpType = std::move(type); }
    bool willJump() const { return curJumpType.has_value(); }
    void resetJumpType() { curJumpType.reset(); }

    void setItemNumJumpDungeon(int64_t count) { needNum = count; }
    void setBPassDungeon(bool passing) { bPassDungeon_ = passing; }
    bool getBPassDungeon() const { return bPassDungeon_; }  // from the jump until the campaign map is left

    // Closes the layers that the jump left open on the city.
    void setClearCityFunc(WeakCallback<> clear = {}) { clearCb_ = std::move(clear); }
    WeakCallback<> getClearCityFunc() const { return clearCb_; }
    void removeClearCityFunc() { clearCb_ = {}; }

    // What the arena picker, the guild hall or the god palace opens by itself once a jump has led there: "pvp_more",
    // "guild_monster". They take it; the city drops it when the jump ends before.
    std::string KindDoGo;
    std::string takeKind() { return std::exchange(KindDoGo, {}); }
    bool ledNowhere = false;  // the last jump by a word

    std::optional<JumpType> curJumpType;
    int64_t needNum = 0;
    std::optional<std::string> fromName;
    std::optional<std::string> itemId;
    bool jumpElite = false;         // the next campaign map opens on its elite side
    WeakCallback<> offeredClearCb;  // what the next jump takes as its clear function

private:
    bool bPassDungeon_ = false;
    WeakCallback<> clearCb_;
};

// A screen that offers a jump first says how its layers on the city are closed.
namespace ComFunc {
void setClearCityFunc(WeakCallback<> = {});
WeakCallback<> getClearCityFunc();
}  // namespace ComFunc
