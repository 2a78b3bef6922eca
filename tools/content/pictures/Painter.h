#pragma once

#include "tools/content/Output.h"
#include "tools/content/pictures/Rows.h"
#include "tools/content/pictures/Templates.h"

// Turns picture rows into files of the output, by the palette, templates and parameter sets of a content folder.
// Any step may add rows of its own making. It must live until the output is written.
class Painter {
public:
    // `version` differs when the same drawing would give other bytes.
    Painter(const Path& content, Output&, std::string version);

    // A row as in content/pictures: {"name": ..., "template": ..., "size": [w, h], parameters...}.
    void add(const Row&);
    // Those of content/pictures.
    void addListed();
    // The members of a named parameter set, after those of the sets it builds on; formulas are not yet filled in.
    Json set(const std::string& name) const;

private:
    void addFamily(const Row&, std::span<const Json::Member> ranges, const Scope&);
    void addOne(const Row&, Scope);
    Value::List valuesOfRange(const Json&) const;
    Json withSets(const Json& fields, const Scope&, int depth = 0) const;

    Output& output_;
    std::string version_;
    Scope palette_;
    Templates templates_;
    std::vector<Row> listed_;
    std::map<std::string, Row> sets_;
};
