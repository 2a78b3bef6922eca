/*
 * Reads tables that people write and gives each row the file and line where it began, so that
 * later messages can point there. The text is parsed first and then walked again for the lines,
 * which are matched to the parsed objects by index. Templates are laid under rows in a separate
 * pass over what was read.
 */
#include "tools/content/Rows.h"

#include "tools/content/Work.h"

namespace {

// The lines on which the outermost objects of well-formed JSON begin.
std::vector<size_t> linesOfObjects(std::string_view json) {
    std::vector<size_t> lines;
    size_t line = 1, depth = 0;
    for (size_t at = 0; at < json.size(); ++at) {
        // Only braces count towards the depth, so the brackets of the outer array don't hide its
        // objects.
        if (json[at] == '{' && depth++ == 0) lines.push_back(line);
        if (json[at] == '}') --depth;
        const size_t end = endOfAside(json, at);
        // An aside may span lines, so its newlines are counted before it is skipped.
        line += size_t(std::ranges::count(json.substr(at, end + 1 - at), '\n'));
        at = end;
    }
    return lines;
}

}  // namespace

std::vector<Row> readRows(const Path& content, const std::string& folder) {
    std::vector<Row> rows;
    for (const std::string& file : filesBelow(content / folder, ".json")) {
        const std::string name = folder + "/" + file, text = readSource(content / name);
        const Json table = *Json::read(text, name);
        // With an object in every place, `lines` has one entry for each item, and `lines[i]` below
        // fits `table[i]`.
        if (!table.isArray() || !std::ranges::all_of(table.items(), &Json::isObject))
            throw DataError(name + ": expected an array of objects");
        const std::vector<size_t> lines = linesOfObjects(text);
        for (size_t i = 0; i < table.size(); ++i) rows.push_back({table[i], name + ":" + std::to_string(lines[i])});
    }
    return rows;
}

void fileRow(std::map<std::string, Row>& rows, const std::string& kind, const Json& name, const Row& row) {
    // `emplace` keeps the row that came first, whose origin the message then names.
    if (const auto [first, isNew] = rows.emplace(name.toText(), row); !isNew)
        throw DataError(row.origin + ": " + givenTwice(kind + " " + name.dump(), first->second.origin));
}

std::vector<Row> withTemplates(const std::vector<Row>& rows) {
    // All templates are filed before a row uses one, so a template may stand below its users.
    std::map<std::string, Row> templates;
    for (const Row& row : rows) {
        if (row.fields["name"].exists()) continue;
        if (!row.fields["template"].exists()) throw DataError(row.origin + ": the row has no \"name\"");
        fileRow(templates, "template", row.fields["template"], row);
    }
    std::vector<Row> named;
    for (const auto& [fields, origin] : rows) {
        if (!fields["name"].exists()) continue;
        const std::string wanted = fields["template"].toText();
        if (!wanted.empty() && !templates.contains(wanted))
            throw DataError(origin + ": unknown template '" + wanted + "'");
        // A row without a template looks up the empty name, which makes an empty row to lie under
        // it.
        named.push_back({templates[wanted].fields.with(fields).with("template", {}), origin});
    }
    return named;
}
