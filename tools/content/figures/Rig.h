#pragma once

#include <map>

#include "tools/content/Rows.h"

// A template of figures, with all that it takes over from the rig it is built on. content/figures/README.md describes
// the entries; they stay as they were written, so that a fault in one names its place.
struct Rig {
    using Entries = std::map<std::string, Json, std::less<>>;

    std::vector<Json> bones;  // parents before their children
    Entries parts, poses, motions;
    Json animations;

    size_t boneIndex(std::string_view name, const Json& place) const;
    // Fails at `place` when there is no such entry; `kind` is "pose", "motion" or "part".
    static Json entry(const Entries&, std::string_view kind, std::string_view name, const Json& place);
};

// The rigs among the rows of the figure table, by their names and by their other names.
class Rigs {
public:
    explicit Rigs(const std::vector<Row>&);

    const Rig& operator[](const std::string& name) const;

private:
    Rig build(const Json& row, int depth) const;

    std::map<std::string, Row> rows_;  // by every name
    std::map<std::string, Rig> rigs_;  // by the first
};

// Lays `changes` over `animations`, member by member of each. False takes an animation away.
Json withAnimations(Json animations, const Json& changes);
