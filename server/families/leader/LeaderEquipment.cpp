// What the player does with the leader's equipment: wearing, decomposing, stars, transfer and wash.

#include "rules/leader/LeaderEquipment.h"

#include "server/Routes.h"
#include "server/families/leader/Leader.h"

using namespace LeaderEquipment;

namespace {

// What the latest wash has replaced, for as long as it can be had back.
struct LastWash {
    SAVED_AS("last_wash")
    std::string piece;
    // Counted from 0, unlike the position in the request.
    int64_t slot = 0;
    // Kept as a copy, because the wash overwrites the original in the piece.
    Leader::Piece::Attribute replaced;
    RECORD(piece, slot, replaced)
};

// Joins a piece with its table row for the length of one request. The piece is a reference into
// the leader's map, so changes to it are saved, but it must not be touched after the erase. The id
// is a copy and outlives it.
struct OwnedPiece {
    std::string id;
    Leader::Piece& piece;
    Json row;
    // Noted when the piece is looked up; a later change of the deck doesn't show here.
    bool worn;

    int64_t stage() const { return row["stage"].toInt(); }
};

OwnedPiece ownedPiece(Call& call, const std::string& id) {
    Leader& leader = call.account.state<Leader>();
    const auto found = leader.pieces.find(id);
    require(found != leader.pieces.end(), "You have no such piece.");
    return {id, found->second, call.table("lweaponidconfig").need(found->second.lwid),
            std::ranges::count(leader.deck, id) > 0};
}

Json suitOf(const Call& call, const OwnedPiece& owned) {
    return call.table("suitconfig").need(owned.row["suit"].toText());
}

// Stars are priced by the level that the piece requires. Past the last star there is no row, which
// attemptStar takes as the sign that the piece is finished.
Json starRow(const Call& call, const OwnedPiece& owned, int star) {
    return call.table("upweaponstar")[owned.row["require_lv"].toText()][std::to_string(star)];
}

void requirePair(const OwnedPiece& worn, const OwnedPiece& loose) {
    require(worn.worn && !loose.worn && worn.row["pos"] == loose.row["pos"],
            "That takes a worn piece and one of its kind from the bag.");
}

// The request carries the whole deck, not one change. It is checked in full and replaces the old
// one only at the end, so a bad entry leaves the leader dressed as before.
void wear(Call& call) {
    std::vector<std::string>& deck = call.account.state<Leader>().deck;
    const Json asked = call.fields["l_weapon_deck"];
    require(asked.isArray() && asked.size() == deck.size(), "The leader has six places for equipment.");
    std::vector<std::string> next;
    std::set<int64_t> positions;
    for (const Json& entry : asked.items()) {
        // An empty entry is kept as an empty slot and needs no further checks.
        if (next.emplace_back(entry.toText()).empty()) continue;
        const OwnedPiece owned = ownedPiece(call, next.back());
        // The insert fails if the place is already taken, which also stops the same piece from
        // being worn twice.
        require(positions.insert(owned.row["pos"].toInt()).second, "The leader wears one piece in each place.");
        // A piece that is already worn stays allowed whatever its level; only newly worn ones are
        // checked.
        require(owned.worn || owned.row["require_lv"].toInt() <= call.account.property.lv, "Your level is too low.");
    }
    deck = next;
}

// Joins the pieces named by id with the loose ones of the chosen stages. Worn pieces are passed
// over only in the choice by stage; a named one is turned down later in sell.
std::vector<std::string> piecesToSell(Call& call) {
    std::vector<std::string> ids;
    for (const Json& id : call.fields["sell_ulwids"].items()) ids.push_back(id.toText());
    std::set<int64_t> stages;
    for (const Json& stage : call.fields["stage"].items()) stages.insert(stage.toInt());
    for (const auto& entry : call.account.state<Leader>().pieces)
        if (const OwnedPiece owned = ownedPiece(call, entry.first); !owned.worn && stages.contains(owned.stage()))
            ids.push_back(owned.id);
    return ids;
}

void sell(Call& call) {
    const std::vector<std::string> ids = piecesToSell(call);
    require(!ids.empty(), "There is nothing to dismantle.");
    Amounts yield;
    for (const std::string& id : ids) {
        const OwnedPiece owned = ownedPiece(call, id);
        require(!owned.worn, "The leader wears that piece.");
        yield["gold"] += owned.row["sell"].toInt();
        // Stones come back only from a certain number of stars on, and the amount is read from the
        // row of the star the piece has reached.
        if (owned.piece.star >= stonesReturnFrom)
            yield[starStone] += starRow(call, owned, owned.piece.star)["depart"].toInt();
        // Must come last, since the star is read through a reference to the piece.
        call.account.state<Leader>().pieces.erase(id);
    }
    call.account.give(toJson(yield), call.content());
    call.result(toJson(yield).with("del_ulwids", toJson(ids)));
}

void attemptStar(Call& call) {
    const OwnedPiece owned = ownedPiece(call, call.text("weapon_id"));
    require(call.account.property.lv >= starsOpenAt, "Your level is too low.");
    require(owned.worn && takesStars(owned.row["require_lv"].toInt(), owned.stage()), "That piece takes no stars.");
    // The cost is that of the star aimed at, not of the one the piece has.
    const Json cost = starRow(call, owned, owned.piece.star + 1);
    require(cost.exists(), "That piece has all its stars.");
    // Gold and stones are paid before the draw, so a failure costs them too.
    call.pay("gold", cost["gold"].needInt());
    call.pay(starStone, cost["stone"].needInt());
    // With a rate of 40, draws from 1 to 40 succeed and 41 to 100 end here. A failure takes no
    // star away and counts as no deed.
    if (call.world.random.between(1, 100) > cost["rate"].needInt()) return;
    call.deed("leader_star_up");
    // The star is raised in the saved piece by this very condition, so it must run even if the
    // announcement is ever dropped.
    if (++owned.piece.star == topStar)
        call.announce({call.account.property.username + "|yellow", " has forged the ninth star into ",
                       owned.row["name"].toText() + "|yellow", "!"});
}

// The two swap their secondary attributes; stars stay where they are.
void transfer(Call& call) {
    // Here the "master" is the piece from the bag and the "salve" the worn one; wash has them the
    // other way round.
    const OwnedPiece loose = ownedPiece(call, call.text("master_ulwid"));
    const OwnedPiece worn = ownedPiece(call, call.text("salve_ulwid"));
    requirePair(worn, loose);
    require(mayTransfer(worn.stage(), loose.stage()), "The quality of these pieces allows no transfer.");
    // Each piece is priced by its own suit, and the dearer of the two prices is charged.
    const auto price = [&](const OwnedPiece& one) { return suitOf(call, one)["exchange_attr_gold"].needInt(); };
    call.pay("gold", std::max(price(worn), price(loose)));
    std::swap(worn.piece.attributes, loose.piece.attributes);
    // A remembered wash points at a slot by number. After the swap that slot holds another
    // attribute, so recovering into it would mix up the pieces.
    call.account.state<LastWash>() = {};
}

// Any of the material's attributes is as likely as any other.
void wash(Call& call) {
    const OwnedPiece worn = ownedPiece(call, call.text("master_ulwid"));
    const OwnedPiece material = ownedPiece(call, call.text("salve_ulwid"));
    require(call.account.property.lv >= washOpensAt(call.table("mainconfig")), "Your level is too low.");
    requirePair(worn, material);
    require(mayWash(worn.stage(), material.stage()), "The quality of these pieces allows no reforging.");
    auto& attributes = worn.piece.attributes;
    // The position may be one past the last attribute, as long as there is a slot for it. A piece
    // with two attributes accepts 1 to 3 if it has three slots or more, and 3 adds a new one.
    const size_t slot = size_t(call.count("pos", 1, int64_t(std::min(attributes.size() + 1, attributeSlots)))) - 1;
    const auto price = [&](const OwnedPiece& one) {
        return suitOf(call, one)["choose_attr_gold"][one.row["stage"].toText()].needInt();
    };
    call.pay("gold", std::max(price(worn), price(material)));

    // Whatever the previous wash left to recover is given up here, even if this one replaces
    // nothing.
    LastWash& last = call.account.state<LastWash>() = {};
    // Stays 0 when the material has no attributes, and so tells the client that nothing was taken
    // over. Otherwise it is the position in the material, counted from 1.
    int64_t drawn = 0;
    if (!material.piece.attributes.empty()) {
        drawn = call.world.random.between(1, std::ssize(material.piece.attributes));
        if (slot < attributes.size())
            last = {worn.id, int64_t(slot), attributes[slot]};
        else
            attributes.emplace_back();
        // Copied before the material is erased. Only an overwritten attribute was remembered
        // above; one in a new slot leaves nothing to recover.
        attributes[slot] = material.piece.attributes[size_t(drawn - 1)];
    }
    // The material is used up even if it had nothing to give.
    call.account.state<Leader>().pieces.erase(material.id);
    call.result({{"pos", drawn}, {"del_ulwids", Json::array({material.id})}});
}

void recover(Call& call) {
    // Taking the record out clears it at once, so one wash can be undone only once.
    const LastWash last = std::exchange(call.account.state<LastWash>(), {});
    require(!last.piece.empty(), "There is no attribute to recover.");
    // The price depends on the grade of the attribute that comes back, not on the one it
    // displaces.
    call.pay("coin", recoverPrice(call.table("mainconfig"), last.replaced.grade));
    ownedPiece(call, last.piece).piece.attributes.at(size_t(last.slot)) = last.replaced;
}

}  // namespace

// The names on both sides differ: what the request calls choosing a second attribute is the wash
// here, and exchanging is the transfer.
void addLeaderEquipment(Routes& routes) {
    routes.on(Req::LeaderUseLWeapon, wear);
    routes.on(Req::LeaderSellLWeapons, sell);
    routes.on(Req::LeaderUpWeaponStar, attemptStar);
    routes.on(Req::LeaderExchangeAttr, transfer);
    routes.on(Req::LeaderChooseSecondAttr, wash);
    routes.on(Req::LeaderLeqRecover, recover);
}
