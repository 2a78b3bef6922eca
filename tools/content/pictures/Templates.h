#pragma once

#include "engine/base/Files.h"
#include "tools/content/pictures/Formula.h"

// The vector templates below a folder, by name ("ui/button"): pieces of SVG with {formulas} and @directives, as
// content/README.md describes them. All are read at once; any thread may then expand them. Errors are DataErrors
// that name the file and the line.
class Templates {
public:
    struct Drawing {
        std::string elements;  // of SVG
        std::string used;      // the names of the templates that it came from, a line each
    };

    explicit Templates(const Path& folder);

    bool has(std::string_view name) const { return templates_.contains(name); }
    bool takes(std::string_view name, std::string_view parameter) const;
    // `arguments` fill the template's parameters; it reads other names from the scopes around.
    Drawing expand(std::string_view name, Scope arguments) const;
    // Differs when one of the templates that a drawing used has changed or gone.
    std::string digestOf(std::string_view used) const;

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
    std::map<std::string, std::string, std::less<>> digests_;
};
