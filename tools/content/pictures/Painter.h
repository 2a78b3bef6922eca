#pragma once

#include "tools/content/Output.h"
#include "tools/content/Rows.h"
#include "tools/content/pictures/Raster.h"
#include "tools/content/pictures/Templates.h"

// Turns picture rows into files of the output, by the palette, templates and parameter sets of a content folder.
// Any step may add rows of its own making. It must live until the output is written.
class Painter {
public:
    // One of the family that a row stands for.
    struct Member {
        Json fields;  // the row's own, over those of its sets
        Json shared;  // those of its sets alone
        Scope scope;  // its parameters, within the palette

        Value need(const std::string& key) const;
        Json filledFields() const;  // without "name" and "each", and with the formulas of its own texts filled in
    };
    struct Order {
        std::string name, origin;
        std::string drawing;  // the template
        Value size;           // [width, height]
        Edges edges = Edges::any;
    };
    struct Versions {
        std::string language;  // differs when the same templates would give another drawing
        std::string raster;    // differs when the same drawing would give other bytes
    };

    Painter(const Path& content, Output&, Versions);

    // A row as in content/pictures: {"name": ..., "template": ..., "size": [w, h], parameters...}.
    void add(const Row&);
    // Those of content/pictures.
    void addListed();
    // The members of a named parameter set, after those of the sets it builds on; formulas are not yet filled in.
    Json set(const std::string& name) const;

    // For steps whose rows have "each", "with" and parameters too.
    std::vector<Member> family(const Row&) const;
    void draw(const Order&, Scope);  // a scope right within the palette, as those of `family`
    static bool isParameter(std::string_view key);
    static Value valueOf(const Json&, const Scope&);

private:
    void gather(std::vector<Member>&, const Row&, std::span<const Json::Member> ranges, Scope) const;
    Member memberOf(const Row&, Scope) const;
    Order orderOf(const Row&, const Member&) const;
    Value::List valuesOfRange(const Json&) const;
    Json withSets(const Json& fields, const Scope&, int depth = 0) const;

    Output& output_;
    Versions versions_;
    Scope palette_;
    std::string commonDigest_;  // of what every picture depends on
    Templates templates_;
    std::vector<Row> listed_;
    std::map<std::string, Row> sets_;
};
