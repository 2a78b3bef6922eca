/*
 * Shows the sources of an item as rows and leads to the one that is tapped. A key is first looked
 * up as a campaign room, then as a feature in `sources`; one that is neither is shown as plain
 * text. `list` builds the rows and fills them by `show`, which keeps the key and the callbacks for
 * `jump`. A room goes to `jumpToDungeon`, any other key to `ComFunc::jumpFunction`.
 */
#include "app/Common/Prompts/PathJumpNode.h"

#include "app/Common/Prompts/JumpFunction.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"

namespace {

// `icon` is a file name without its ending, `text` the key of a language text.
struct Source {
    std::string_view key, icon, text;
};

constexpr Source sources[] = {
    {"shopTime", "shop", "PackTextA1"},
    {"shopItem", "shop", "PackTextA2"},
    {"pvpTime", "arenaShop", "PackTextA3"},
    {"warTime", "warShop", "PackTextA10"},
    {"weapon_gacha", "weaponDraw", "PackTextA4"},
    {"unionTime", "guildShop", "PackTextA5"},
    {"unionItem", "guildShop", "PackTextA6"},
    {"killGeneralTime", "generalShop", "PackTextA7"},
    {"sura", "trial", "PackTextA8"},
    {"god_wep_room", "palace", "PackTextA9"},
    {"pvp", "arena", "PackTextB1"},
    {"warlords", "arena", "PackTextB10"},
    {"chaos", "arena", "PackTextB11"},
    {"kill_general", "general", "PackTextB2"},
    {"star", "star", "PackTextB3"},
    {"gacha", "tavern", "PackTextB4"},
    {"expedition", "expedition", "PackTextB5"},
    {"normal_dungeon", "fight", "PackTextB6"},
    {"elite_dungeon", "fight", "PackTextB7"},
    {"guild", "guild", "PackTextB8"},
    {"buy_gold", "gold", "PackTextB9"},
    {"smash_egg", "events", "PackTextB12"},
};

Json roomOf(std::string_view key) {
    return the<DICT>().serverRoomCfg[key];
}

}  // namespace

GridView& PathJumpNode::list(const Ui& ui, std::string_view holder, const std::vector<std::string>& sourceKeys,
                             Params params) {
    // A holder 570 wide gives a scale of 1.2 and rows 128.4 high.
    const float room = ui.get(holder).size.width, scale = room / width;
    // The keys are held by reference, so the vector must outlive the grid; the callbacks are
    // copied.
    const auto fill = [&sourceKeys, params, scale](PathJumpNode& row, const std::string& key, int index) {
        row.setScale(scale);
        row.show(key, params);
        // The last row has no separator: of three keys, index 2 gives 3 < 3.
        row.ui().show("lineSp", index + 1 < std::ssize(sourceKeys));
    };
    return ui.grid<PathJumpNode>(holder, {room, height * scale}, sourceKeys, fill);
}

std::string PathJumpNode::nameOf(std::string_view key) {
    if (const Json room = roomOf(key); room.exists()) return room["title"].toText() + ": " + room["name"].toText();
    const Source* source = std::ranges::find(sources, key, &Source::key);
    return source == std::end(sources) ? std::string(key) : getLanText(source->text);
}

void PathJumpNode::initUI() {
    // `jump` reads the key at the tap, so `show` can give the row another one without a new
    // handler.
    ui_.onTap("source", [this] { jump(); });
}

void PathJumpNode::show(std::string_view sourceKey, Params params) {
    key_ = sourceKey;
    params_ = std::move(params);
    const Json room = roomOf(key_);
    const Source* source = std::ranges::find(sources, key_, &Source::key);
    // `source` may be the end of the table, so it is read only where `isKnown` holds.
    const bool isRoom = room.exists(), isKnown = !isRoom && source != std::end(sources);

    ui_.show("known", isRoom || isKnown);
    ui_.show("room", isRoom);
    // The unused text is emptied, lest a row that is filled again keep its old one.
    ui_.text("descLb", isKnown ? nameOf(key_) : "");
    ui_.text("nothingLb", isRoom || isKnown ? "" : key_);
    ui_.picture("icon", formatText("IMGUI/GetWay/%s.png", isKnown ? source->icon : "fight"));
    if (!isRoom) return;
    // Room "12_3" lies on floor "12"; a key without an underscore is taken whole.
    const Json floor = the<DICT>().serverDungeonWorldCfg[key_.substr(0, key_.find('_'))];
    ui_.text("floorLb", floor["name"].toText() + ": " + floor["desc"].toText());
    ui_.text("roomLb", nameOf(key_), StageColor[6]);
}

void PathJumpNode::jump() {
    // Must precede `beforeJump`, which may already take a scene away.
    if (awaitsAnswer(the<Director>().running())) return;
    params_.beforeJump();
    // `onJumped` is left to `jumpFunction`, which skips it when the jump fails, while
    // `onDungeonJump` below follows each tap on a room.
    if (!roomOf(key_).exists()) return ComFunc::jumpFunction(key_, params_.onJumped);
    the<JumpFunc>().jumpToDungeon(key_, params_.neededCount, getLanText("goBack"), params_.itemId);
    params_.onDungeonJump();
}
