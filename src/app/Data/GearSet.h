#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "app/Data/Catalogue.h"

// The player's pieces of one sort of hero gear, by unique id, by wearer and by kind. Servers send such a set whole.
// `uid` and `kind` are the members of a piece that hold its unique id and the id of its row in the tables.
template <class Piece, auto uid, auto kind>
class GearSet {
public:
    using Pieces = Catalogue<Piece>;

    GearSet() = default;
    GearSet(const GearSet&) = delete;  // the indexes point into the pieces

    // Leaves exactly the pieces of `block`. `make(record, held)` answers the piece that a record is merged into, and
    // may move from `held`, the one that had this id so far (or null). One that the tables lack is left out.
    template <class Make>
    void replace(const Json& block, Make make) {
        Pieces before = std::exchange(pieces_, {});
        block.eachMember([&](std::string_view id, const Json& record) {
            try {
                Piece piece = make(record, findIn(before, id));
                piece.update(record).*uid = id;
                pieces_.emplace_hint(pieces_.end(), id, std::move(piece));
            } catch (const DataError& error) {
                logWarning(error.what());
            }
        });
        index();
    }

    const Pieces& all() const { return pieces_; }
    Pieces& all() { return pieces_; }

    const Piece* find(std::string_view id) const { return findIn(pieces_, id); }

    const Piece* wornBy(std::string_view ucid) const {
        const auto found = byWearer_.find(ucid);
        return found == byWearer_.end() ? nullptr : found->second;
    }

    std::vector<const Piece*> ofKind(std::string_view id) const {
        const auto found = byKind_.find(id);
        return found == byKind_.end() ? std::vector<const Piece*>{} : found->second;
    }

    // What refining may use up: pieces of that kind that are neither worn nor raised, other than `refined` itself.
    std::vector<const Piece*> spares(std::string_view id, std::string_view refined) const {
        std::vector<const Piece*> pieces = ofKind(id);
        std::erase_if(pieces, [&](const Piece* piece) {
            return piece->lv_ != 1 || piece->refinelv_ != 0 || !piece->used_by_.empty() || piece->*uid == refined;
        });
        return pieces;
    }

    // The unique ids of `count` of those; nothing when there are fewer.
    std::optional<std::vector<std::string>> spareIds(std::string_view id, std::string_view refined,
                                                     size_t count) const {
        const std::vector<const Piece*> pieces = spares(id, refined);
        if (pieces.size() < count) return {};
        std::vector<std::string> ids;
        for (size_t i = 0; i < count; ++i) ids.push_back(pieces[i]->*uid);
        return ids;
    }

private:
    void index() {
        byWearer_.clear();
        byKind_.clear();
        for (const auto& [id, piece] : pieces_) {
            if (!piece.used_by_.empty()) byWearer_.emplace(piece.used_by_, &piece);
            byKind_[piece.*kind].push_back(&piece);
        }
    }

    Pieces pieces_;
    std::unordered_map<std::string_view, const Piece*> byWearer_;
    std::unordered_map<std::string_view, std::vector<const Piece*>> byKind_;
};
