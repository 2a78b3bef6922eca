/*
 * Works out what lies on each cell of an area's map, storing none of it: the same area id, content
 * and residents give the same map at each request. The map is cut into blocks with at most one
 * such city each. Around each of four capitals, blocks are numbered as seats; even seats go to
 * residents, odd ones stay free for newcomers, and farther blocks get a lord by chance. lordOf
 * leads from block to lord and cityOf back, so they must change together.
 */
#include "server/families/map/Land.h"

#include <algorithm>
#include <charconv>

namespace {

constexpr int blockSize = 4, blocks = MapRules::size / blockSize;
constexpr int seats = 441;  // around each capital: 21 by 21 blocks
constexpr int kingdoms = 4;
constexpr int neutralReach = 50;  // of the middle, along the grid
constexpr int64_t firstFarLord = Inhabitants::firstFarLord;
// Each question draws with a purpose of its own, so that answers about one place don't depend on
// each other.
constexpr uint64_t whatLies = 1, whoseCity = 2, whichSite = 3, whoseLand = 4;

// Seats lie in rings around the capital's block, each side of a ring beginning at a corner.
int ringOf(int seat) {
    // Ring 0 is seat 0, ring 1 has seats 1 to 8 and ring 2 seats 9 to 24.
    int ring = 0;
    while ((2 * ring + 1) * (2 * ring + 1) <= seat) ++ring;
    return ring;
}

// Seat 12 lies in ring 2 as number 3 of its first side, which gives {2, 1}.
MapCell offsetOf(int seat) {
    const int ring = ringOf(seat);
    if (ring == 0) return {0, 0};
    const int along = seat - (2 * ring - 1) * (2 * ring - 1), side = along / (2 * ring), step = along % (2 * ring);
    switch (side) {
    case 0: return {ring, -ring + step};
    case 1: return {ring - step, ring};
    case 2: return {-ring, ring - step};
    default: return {-ring + step, -ring};
    }
}

// The inverse of offsetOf: {2, 1} gives 9 + 1 + 2 = 12. The strict comparisons leave each corner
// to the side that begins there.
int seatAt(MapCell offset) {
    const auto [x, y] = offset;
    const int ring = std::max(std::abs(x), std::abs(y));
    if (ring == 0) return 0;
    const int first = (2 * ring - 1) * (2 * ring - 1);
    if (x == ring && y < ring) return first + y + ring;
    if (y == ring && x > -ring) return first + 2 * ring + ring - x;
    if (x == -ring && y > -ring) return first + 4 * ring + ring - y;
    return first + 6 * ring + x + ring;
}

// Counted in blocks, not in cells.
MapCell capitalOf(int kingdom) {
    constexpr int near = blocks / 4, far = blocks - 1 - near;
    return {kingdom == 1 || kingdom == 2 ? near : far, kingdom == 1 || kingdom == 4 ? near : far};
}

std::optional<int64_t> numberIn(std::string_view uid) {
    int64_t number = 0;
    const auto [end, error] = std::from_chars(uid.data(), uid.data() + uid.size(), number);
    if (error != std::errc() || end != uid.data() + uid.size()) return std::nullopt;
    return number;
}

uint64_t seedOf(std::string_view areaId) {
    uint64_t seed = 7;
    for (const char letter : areaId) seed = seed * 1'000'003 + uint8_t(letter);
    return seed;
}

}  // namespace

Land::Land(const Call& call)
    : seed_(seedOf(call.account.areaId)),
      content_(call.content()),
      residents_(call.world.inhabitants.of(call.account.areaId, call.content())) {
    const int64_t lowest = content_.own("map").need("lowest_lv").needInt();
    // Relies on residents being sorted with the highest levels first; those below the lowest level
    // get no seat.
    settled_ = std::ranges::partition_point(residents_, [&](const Resident& one) { return one.lv >= lowest; }) -
               residents_.begin();
}

// The shifts keep x, y and purpose in separate bits.
Random Land::dice(MapCell cell, uint64_t purpose) const {
    Random dice(seed_ ^ (uint64_t(cell.x) << 40) ^ (uint64_t(cell.y) << 20) ^ purpose);
    return Random(uint64_t(dice.between(0, INT64_MAX)));
}

int Land::kingdomOf(MapCell cell) const {
    constexpr int middle = MapRules::size / 2;
    if (std::abs(cell.x - middle) + std::abs(cell.y - middle) < neutralReach) return 0;
    const int own = cell.x <= middle ? (cell.y <= middle ? 1 : 2) : (cell.y <= middle ? 4 : 3);
    const Block block{(cell.x - 1) / blockSize, (cell.y - 1) / blockSize};
    const MapCell capital = capitalOf(own);
    const int seat = seatAt({block.x - capital.x, block.y - capital.y});
    if (seat < seats && seat % 2 == 1) return own;  // newcomers live among their own
    Random chance = dice({block.x, block.y}, whoseLand);
    if (!chance.chance(content_.own("map").need("foreign").needReal())) return own;
    // Never his own kingdom: for 3, the draws 0, 1 and 2 give 4, 1 and 2.
    return int(own + chance.between(0, kingdoms - 2)) % kingdoms + 1;
}

// Tries six blocks at most, so it can come back empty even where a lord lives near.
std::string Land::anyLordNear(MapCell cell, Random& chance) const {
    constexpr int reach = 8, tries = 6;
    const auto near = [&](int at) {
        return std::clamp(int((at - 1) / blockSize + chance.between(-reach, reach)), 0, blocks - 1);
    };
    for (int i = 0; i < tries; ++i)
        if (std::string lord = lordOf({near(cell.x), near(cell.y)}); !lord.empty()) return lord;
    return "";
}

MapCell Land::siteIn(Block block) const {
    const int step = int(dice({block.x, block.y}, whichSite).between(1, blockSize));
    return {block.x * blockSize + blockSize, block.y * blockSize + step};
}

std::string Land::lordOf(Block block) const {
    for (int kingdom = 1; kingdom <= kingdoms; ++kingdom) {
        const MapCell capital = capitalOf(kingdom);
        const int seat = seatAt({block.x - capital.x, block.y - capital.y});
        if (seat >= seats) continue;
        if (seat % 2 == 1) return "";
        // Deals residents out to the kingdoms in turn: seat 6 of kingdom 2 belongs to number 13.
        // Seats beyond the last settled resident are left to chance like far blocks.
        const int64_t number = int64_t(seat) / 2 * kingdoms + kingdom - 1;
        if (number < settled_) return residents_[size_t(number)].uid;
        break;
    }
    const double density = content_.own("map").need("cities").needReal();
    if (!dice({block.x, block.y}, whoseCity).chance(density)) return "";
    // The block is written into the uid, so cityOf can read it back without a search.
    return std::to_string(firstFarLord + block.x * blocks + block.y);
}

std::optional<MapCell> Land::cityOf(std::string_view lord) const {
    const std::optional<int64_t> number = Inhabitants::isTheirs(lord) ? numberIn(lord) : std::nullopt;
    if (!number) return std::nullopt;
    if (*number >= firstFarLord) {
        const int64_t place = *number - firstFarLord;
        const Block block{int(place / blocks), int(place % blocks)};
        // A number alone proves nothing: the block must really have drawn this lord.
        if (block.x >= blocks || lordOf(block) != lord) return std::nullopt;
        return siteIn(block);
    }
    const auto found = std::ranges::find(residents_, lord, &Resident::uid);
    const int64_t place = found - residents_.begin();
    // A lord who isn't found has the list's length as his place, which is never below `settled_`.
    if (place >= settled_ || place / kingdoms * 2 >= seats) return std::nullopt;
    const MapCell capital = capitalOf(int(place % kingdoms) + 1), offset = offsetOf(int(place / kingdoms) * 2);
    return siteIn({capital.x + offset.x, capital.y + offset.y});
}

// Odd seats only, which lordOf leaves empty.
MapCell Land::newcomersSite(int kingdom, int number) {
    const MapCell capital = capitalOf(kingdom), offset = offsetOf(number * 2 + 1);
    return {(capital.x + offset.x + 1) * blockSize, (capital.y + offset.y) * blockSize + 2};
}

Land::Cell Land::at(MapCell cell) const {
    if (!cell.isOnMap()) return {};
    if (MapRules::isCitySite(cell)) {
        const Block block{(cell.x - 1) / blockSize, (cell.y - 1) / blockSize};
        if (siteIn(block) != cell) return {};
        std::string lord = lordOf(block);
        if (lord.empty()) return {};
        return {"city", 0, std::move(lord)};
    }
    const Json rules = content_.own("map");
    Random chance = dice(cell, whatLies);
    // One draw decides between ore, monster and nothing. With shares of 0.1 and 0.2, a draw of
    // 0.25 is a monster and 0.35 nothing. The order of draws is part of the map: another order
    // changes what lies there.
    const double drawn = chance.real(), ores = rules.need("ores").needReal();
    const auto levelUpTo = [&](std::string_view table) {
        return int(chance.between(1, int64_t(content_.table(table).size())));
    };
    if (drawn < ores) {
        const std::string kind(chance.pick(MapRules::resources));
        return {kind, levelUpTo("mineconfig"), ""};
    }
    if (drawn < ores + rules.need("monsters").needReal()) return {"mon", levelUpTo("slgmonconfig"), ""};
    return {};
}
