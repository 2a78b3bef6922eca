#pragma once

#include "engine/base/Files.h"
#include "tools/content/pictures/Formula.h"

// The vector templates below a folder, by name ("ui/button"): pieces of SVG with {formulas} and @directives, as
// content/README.md describes them. All are read at once; any thread may then expand them. Errors are DataErrors
// that name the file and the line.
class Templates {
public:
    explicit Templates(const Path& folder);

    bool has(std::string_view name) const { return templates_.contains(name); }
    bool takes(std::string_view name, std::string_view parameter) const;
    // The SVG elements of a template. `arguments` fill its parameters; it reads other names from the scopes around.
    std::string expand(std::string_view name, Scope arguments) const;

private:
    struct Binding {
        std::string name;
        Formula value;  // none: a parameter without a default
    };
    struct Statement {
        enum class Kind { text, param, let, use, loop, choice };

        Kind kind = Kind::text;
        std::string origin;
        Formula formula;  // the text, the used template's name, the loop's list, or the condition
        std::vector<Binding> bindings;
        std::vector<Statement> body, otherwise;
    };
    using Block = std::vector<Statement>;
    class Parser;
    class Expansion;

    const Block& named(std::string_view name) const;

    std::map<std::string, Block, std::less<>> templates_;
};
