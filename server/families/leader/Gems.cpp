// Gems: opening holes, setting gems and taking them out, and composing them.

#include "server/families/leader/Gems.h"

#include <algorithm>

#include "rules/StuffId.h"
#include "rules/leader/Gems.h"
#include "server/Routes.h"

namespace {

// Opens holes in the worn god weapon and the decorations, moves gems between them and the bag, and
// composes gems into higher ones. A hole is one value with three states: negative is locked, 0 is
// open and empty, and a gem's id means that it is filled. The handlers first find the hole from
// the request and check the rules of its owner; set and empty then do the moving for both kinds of
// owner. The list from gemKinds runs from the lowest level up, and choosing the best gem and
// composing all depend on that order.
bool isLocked(const Json& hole) {
    return hole.toInt() < 0;
}

bool holdsGem(const Json& hole) {
    return StuffId::typeWordOf(hole.toText()) == "gem";
}

void empty(Account& account, Json& hole) {
    // The hole becomes 0 and the gem that was in it goes to the bag. Locked and empty holes are
    // left as they are, so this may be run over a whole row of holes.
    if (holdsGem(hole)) ++account.amountOf(std::exchange(hole, 0).toText());
}

GemKind kindOf(const std::string& id, const Json& row) {
    return {id, row["name"].toText(), row["type"].toText(), int(row["gem_lv"].toInt(1)),
            int(row["min_user_lv"].toInt(1))};
}

// Used for ids from the request as well as for gems already set. The type is checked too, because
// the table holds items other than gems.
GemKind gemCalled(const Call& call, const std::string& id) {
    const Json row = call.table("itemconfig")[id];
    require(row.exists() && StuffId::typeWordOf(id) == "gem", "That is no gem.");
    return kindOf(id, row);
}

const GemKind* nextOf(const GemKind& gem, const std::vector<GemKind>& kinds) {
    // The result points into the caller's list, which must outlive it. It is null when there is no
    // higher gem of the colour.
    const auto next = std::ranges::find_if(
        kinds, [&](const GemKind& kind) { return kind.colour == gem.colour && kind.level == gem.level + 1; });
    return next == kinds.end() ? nullptr : &*next;
}

// ---- Holes ----

Leader::Holes& wornWeaponHoles(Call& call, std::string_view field) {
    Leader& leader = call.account.state<Leader>();
    // The id sent can't choose another weapon; it must name the one being worn, and the holes come
    // from that one.
    require(call.text(field) == leader.lgw_deck, "Your leader doesn't carry that god weapon.");
    return leader.godWeapons.at(leader.lgw_deck).hole;
}

Leader::Decoration& decorationAt(Call& call, std::string_view field) {
    std::vector<Leader::Decoration>& all = call.account.state<Leader>().decorations;
    return all[size_t(call.count(field, 1, std::ssize(all)) - 1)];
}

// "change_id" is a decoration's position as a number, or the worn god weapon's unique id as a text.
Leader::Holes& holesToChange(Call& call) {
    const bool ofWeapon = call.fields["change_id"].isText();
    return ofWeapon ? wornWeaponHoles(call, "change_id") : decorationAt(call, "change_id").hole;
}

size_t indexIn(const Leader::Holes& holes, const Call& call, std::string_view field) {
    return size_t(call.count(field, 1, std::ssize(holes)) - 1);
}

// Takes the position from "decoration_pos" in the request, so it serves only calls that have this
// field. The index counts from 0 and the table from 1.
Json holeRow(const Call& call, size_t index) {
    return call.table("decorationshole")[call.text("decoration_pos")][std::to_string(index + 1)];
}

void openHole(Call& call, Json& hole) {
    require(isLocked(hole), "That socket is open already.");
    call.pay("coin", Gems::holePrice);
    hole = 0;
}

void openWeaponHole(Call& call) {
    Leader::Holes& holes = wornWeaponHoles(call, "ulgw_id");
    const size_t index = indexIn(holes, call, "pos");
    // The holes of a weapon open in order; the first has none before it. Those of a decoration go
    // by the conditions in their own rows instead.
    require(index == 0 || !isLocked(holes[index - 1]), "Open the socket before it first.");
    openHole(call, holes[index]);
}

void openDecorationHole(Call& call) {
    Leader::Decoration& decoration = decorationAt(call, "decoration_pos");
    const size_t index = indexIn(decoration.hole, call, "pos");
    require(Gems::canOpen(holeRow(call, index), call.account.property.lv, decoration.lv, decoration.need_break),
            "That socket can't be opened yet.");
    openHole(call, decoration.hole[index]);
}

// ---- Setting and taking out ----

void set(Call& call, Json& hole, const GemKind& gem) {
    require(!isLocked(hole), "That socket is still locked.");
    require(gem.minPlayerLevel <= call.account.property.lv, "Your level is too low for that gem.");
    // Paid before the old gem comes back, so the gem in the hole can't pay for itself.
    call.pay(gem.id, 1);
    // The old gem must go to the bag before the hole is overwritten, or it would be lost.
    empty(call.account, hole);
    hole = gem.id;
    call.account.property.has_put_gem = true;
    call.deed("gem_inlay");
}

void setInWeapon(Call& call) {
    Leader::Holes& holes = wornWeaponHoles(call, "ulgw_id");
    Json& hole = holes[indexIn(holes, call, "pos")];
    const GemKind gem = gemCalled(call, call.text("use_gem"));
    // The hole being filled is left out of the comparison, so that a gem can be replaced by
    // another of its colour.
    for (const Json& other : holes)
        require(&other == &hole || !holdsGem(other) || gemCalled(call, other.toText()).colour != gem.colour,
                "A god weapon holds one gem of each colour.");
    set(call, hole, gem);
}

void setInDecoration(Call& call) {
    Leader::Holes& holes = decorationAt(call, "decoration_pos").hole;
    const size_t index = indexIn(holes, call, "pos");
    const GemKind gem = gemCalled(call, call.text("use_gem"));
    require(holeRow(call, index)["type"].toText() == gem.colour, "That socket takes another colour.");
    set(call, holes[index], gem);
}

Json& filledHole(Call& call) {
    Leader::Holes& holes = holesToChange(call);
    Json& hole = holes[indexIn(holes, call, "change_hole")];
    require(holdsGem(hole), "There is no gem in that socket.");
    return hole;
}

void takeOut(Call& call) {
    // One hole must have a gem in it. With "all", one gem among the holes is enough, and the empty
    // and locked ones are passed over.
    if (call.text("change_hole") != "all") return empty(call.account, filledHole(call));
    Leader::Holes& holes = holesToChange(call);
    require(std::ranges::any_of(holes, holdsGem), "There is no gem to take out.");
    takeOutGems(call.account, holes);
}

void setBest(Call& call) {
    Json& hole = filledHole(call);
    const GemKind old = gemCalled(call, hole.toText());
    std::vector<GemKind> better = gemKinds(call.content());
    // What remains is of the same colour, of a higher level, in the bag and allowed at the
    // player's level. The order is kept, so the last one is the best: over a gem of level 3, with
    // 4 and 6 held, it is the 6.
    std::erase_if(better, [&](const GemKind& gem) {
        return gem.colour != old.colour || gem.level <= old.level || call.account.countOf(gem.id) == 0 ||
               gem.minPlayerLevel > call.account.property.lv;
    });
    require(!better.empty(), "You have no better gem of that colour.");
    set(call, hole, better.back());
}

// ---- Composing ----

void compose(Call& call, const GemKind& from, const GemKind& to, int64_t times) {
    call.pay(from.id, times * Gems::forOne);
    call.account.amountOf(to.id) += times;
    call.deed("gem_compose", times);
}

void composeStack(Call& call) {
    const GemKind gem = gemCalled(call, call.text("gem_id"));
    const std::vector<GemKind> kinds = gemKinds(call.content());
    const GemKind* next = nextOf(gem, kinds);
    require(next, "That gem is of the highest level.");
    const int64_t most = call.account.countOf(gem.id) / Gems::forOne;
    // At least one is tried even if there are too few gems, so that the shortage comes up in the
    // payment instead of composing none.
    compose(call, gem, *next, call.fields["is_max"].toBool() ? std::max<int64_t>(most, 1) : 1);
    announceIfRare(call, " has combined a ", *next);
}

// From the lowest level up, so that what is made is composed on, for as long as the player could set the outcome.
void composeAll(Call& call) {
    const std::vector<GemKind> kinds = gemKinds(call.content());
    const GemKind* best = nullptr;
    for (const GemKind& gem : kinds) {
        // Counted only when its turn comes, so that gems made a step earlier are in it. If three
        // made one, 9 of level 1 would become 3 of level 2 and then 1 of level 3.
        const int64_t times = call.account.countOf(gem.id) / Gems::forOne;
        const GemKind* next = nextOf(gem, kinds);
        if (times == 0 || !next || next->minPlayerLevel > call.account.property.lv) continue;
        compose(call, gem, *next, times);
        // Levels only go up along the list, so the last one made is of the highest level reached,
        // and only that one is announced.
        best = next;
    }
    require(best, "None of your gems can be combined.");
    announceIfRare(call, " has combined a ", *best);
}

}  // namespace

std::vector<GemKind> gemKinds(const Content& content) {
    std::vector<GemKind> kinds;
    for (const auto& [id, row] : content.table("itemconfig").members())
        if (StuffId::typeWordOf(id) == "gem") kinds.push_back(kindOf(id, row));
    // GemMine's dig, setBest and composeAll rely on this order. Within a level the gems stay in
    // the order of the table.
    std::ranges::stable_sort(kinds, {}, &GemKind::level);
    return kinds;
}

void takeOutGems(Account& account, Leader::Holes& holes) {
    for (Json& hole : holes) empty(account, hole);
}

void announceIfRare(Call& call, std::string_view how, const GemKind& gem) {
    if (gem.level < call.own("gems").need("rare_level").needInt()) return;
    call.announce({call.account.property.username + "|yellow", std::string(how), gem.name + "|yellow", "!"});
}

void addGems(Routes& routes) {
    routes.on(Req::GemLgwOpenHole, openWeaponHole);
    routes.on(Req::GemDecorationOpenHole, openDecorationHole);
    routes.on(Req::GemLgwPutGem, setInWeapon);
    routes.on(Req::GemDecorationPutGem, setInDecoration);
    routes.on(Req::GemGemOut, takeOut);
    routes.on(Req::GemGemBestSuit, setBest);
    routes.on(Req::GemGemProduce, composeStack);
    routes.on(Req::GemTotalGemLvUp, composeAll);
}
