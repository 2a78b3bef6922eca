#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "app/Data/Module/Catalogue.h"

// The player's pieces of one sort of hero gear, by unique id, by wearer and by kind. Servers send such a set whole.
// `uid` and `kind` are the members of a piece that hold its unique id and the id of its row in the tables.
template <class Piece, auto uid, auto kind>
class GearSet {
public:
    using Pieces = Catalogue<Piece>;

    GearSet() = default;
    GearSet(const GearSet&) = delete;  // the indexes point into the pieces

    // Leaves exactly the pieces of `block`. A record is merged into the piece that had its id so far, if
    // `lasts(piece, record)`, and else into `make(record)`. One that the tables lack is logged and left out.
    void replace(const Json& block, auto lasts, auto make) {
        Pieces before = std::exchange(pieces_, {});
        byWearer_.clear();
        byKind_.clear();
        block.eachMember([&](std::string_view id, const Json& record) {
            try {
                const auto held = before.find(id);
                const auto placed = held != before.end() && lasts(held->second, record)
                                        ? pieces_.insert(before.extract(held)).position
                                        : pieces_.emplace(id, make(record)).first;
                placed->second.update(record).*uid = id;
                index(placed->second);
            } catch (const DataError& error) {
                logWarning(error.what());
            }
        });
    }

    const Pieces& all() const { return pieces_; }
    Pieces& all() { return pieces_; }

    const Piece* find(std::string_view id) const { return findIn(pieces_, id); }

    const Piece* wornBy(std::string_view ucid) const {
        const auto found = byWearer_.find(ucid);
        return found == byWearer_.end() ? nullptr : found->second;
    }

    const std::vector<const Piece*>& ofKind(std::string_view id) const { return shelfOf(id).all; }

    // What refining may use up: pieces of that kind that are neither worn nor raised, other than `refined` itself.
    int64_t countSpares(std::string_view id, std::string_view refined) const {
        const Piece* itself = find(refined);
        return std::ssize(shelfOf(id).spare) - (itself && itself->*kind == id && isSpare(*itself));
    }

    // The unique ids of `count` of those; nothing when there are fewer.
    std::optional<std::vector<std::string>> spareIds(std::string_view id, std::string_view refined,
                                                     size_t count) const {
        std::vector<std::string> ids;
        for (const Piece* piece : shelfOf(id).spare)
            if (ids.size() < count && piece->*uid != refined) ids.push_back(piece->*uid);
        return ids.size() == count ? std::optional(ids) : std::nullopt;
    }

private:
    struct Shelf {
        std::vector<const Piece*> all, spare;
    };

    static bool isSpare(const Piece& piece) {
        if constexpr (requires { piece.refinelv_; })
            if (piece.refinelv_ != 0) return false;
        return piece.lv_ == 1 && piece.used_by_.empty();
    }

    void index(const Piece& piece) {
        if (!piece.used_by_.empty()) byWearer_.emplace(piece.used_by_, &piece);
        Shelf& shelf = byKind_[piece.*kind];
        shelf.all.push_back(&piece);
        if (isSpare(piece)) shelf.spare.push_back(&piece);
    }

    const Shelf& shelfOf(std::string_view id) const {
        static const Shelf empty;
        const Shelf* shelf = findIn(byKind_, id);
        return shelf ? *shelf : empty;
    }

    Pieces pieces_;
    std::unordered_map<std::string_view, const Piece*> byWearer_;
    std::unordered_map<std::string_view, Shelf> byKind_;
};
