/*
 * Reads template files into trees of statements and runs these to get SVG text. The constructor
 * parses each file once, so faults of grammar show at once; Expansion then walks the statements
 * for one picture with a scope of values, adding to one text and noting the templates it goes
 * through. Their names leave expand as lines, and digestOf turns such lines into digests of the
 * sources, which tells a caller that a template has changed without expanding it.
 */
#include "tools/content/pictures/Templates.h"

#include <set>

#include "tools/content/Work.h"

namespace {

// Comments go, their line breaks stay.
std::string withoutComments(std::string text) {
    for (size_t start = 0; (start = text.find("<!--", start)) != text.npos;) {
        const size_t close = text.find("-->", start);
        if (close == text.npos) break;
        const auto breaks = std::count(&text[start], &text[close], '\n');
        // Keeps the line numbers of messages right: a comment over three lines leaves two breaks.
        text.replace(start, close + 3 - start, size_t(breaks), '\n');
    }
    return text;
}

// Takes what comes before the separator off the text, without the blanks it starts with.
std::string_view takeUpTo(char separator, std::string_view& text) {
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    const std::string_view first = text.substr(0, text.find(separator));
    text.remove_prefix(std::min(first.size() + 1, text.size()));
    return first;
}

}  // namespace

// Turns one file's lines into statements.
class Templates::Parser {
public:
    Parser(std::string file, std::string_view text) : file_(std::move(file)), rest_(text) {}

    Block all() {
        try {
            Block whole = block();
            if (!directive_.empty()) throw DataError("@" + std::string(directive_) + " closes nothing");
            return whole;
        } catch (const DataError& error) {
            throw DataError(origin() + ": " + error.what());
        }
    }

private:
    using Kind = Statement::Kind;

    std::string origin() const { return file_ + ":" + std::to_string(lineNumber_); }

    // Up to the @end, @else or @elif that ends it, which stays in `directive_`; none at the file's end.
    Block block() {
        Block statements;
        while (!rest_.empty()) {
            line_ = takeUpTo('\n', rest_);
            ++lineNumber_;
            if (line_.empty()) continue;
            directive_ = line_[0] == '@' ? takeUpTo(' ', line_).substr(1) : "";
            if (directive_ == "end" || directive_ == "else" || directive_ == "elif") return statements;
            statements.push_back(statement());
        }
        // Otherwise the @end of an inner block at the end of the file would pass as that of the
        // outer one too.
        directive_ = {};
        return statements;
    }

    Statement statement() {
        if (directive_.empty()) return {Kind::text, origin(), FormulaReader::pattern(line_)};
        if (directive_ == "param") return {Kind::param, origin(), {}, bindings()};
        if (directive_ == "let") return {Kind::let, origin(), {}, bindings()};
        // Values within braces are reckoned from left to right, so the name is off line_ before
        // bindings reads the rest. It ends at the first blank, even inside a formula.
        if (directive_ == "use") return {Kind::use, origin(), FormulaReader::pattern(takeUpTo(' ', line_)), bindings()};
        if (directive_ == "for") return loop();
        if (directive_ == "if") return choice();
        throw DataError("unknown directive @" + std::string(directive_));
    }

    std::vector<Binding> bindings() const {
        std::vector<Binding> all;
        for (FormulaReader reader(line_); !reader.atEnd();) {
            if (!all.empty()) reader.expect(",");
            Binding& binding = all.emplace_back(Binding{reader.name()});
            if (reader.take("=")) binding.value = reader.formula();
        }
        return all;
    }

    Statement loop() {
        FormulaReader reader(line_);
        const Binding item{reader.name()};
        reader.expect("in");
        // origin() is taken here, before block() counts on to the lines of the body.
        Statement result{Kind::loop, origin(), reader.formula(), {item}};
        reader.expectEnd();
        result.body = block();
        expectEndOf(result);
        return result;
    }

    Statement choice() {
        FormulaReader reader(line_);
        Statement result{Kind::choice, origin(), reader.formula()};
        reader.expectEnd();
        result.body = block();
        // The @elif becomes a choice of its own within otherwise. It reads on to the one @end of
        // the whole chain and leaves it in directive_, where this level finds it too.
        if (directive_ == "elif") result.otherwise.push_back(choice());
        if (directive_ == "else") result.otherwise = block();
        expectEndOf(result);
        return result;
    }

    void expectEndOf(const Statement& opened) const {
        if (directive_ != "end") throw DataError("expected the @end of " + opened.origin);
    }

    std::string file_;
    std::string_view rest_, line_, directive_;
    int lineNumber_ = 0;
};

// One picture's run through its template and those that it uses.
class Templates::Expansion {
public:
    explicit Expansion(const Templates& templates) : templates_(templates) {}

    void use(std::string_view name, Scope arguments) {
        if (++depth_ > 24) throw DataError("templates use each other without end");
        // Each use gets another id, so that elements named by it don't clash within one picture.
        // Counting starts anew with each picture, so its text stays the same from run to run.
        arguments.values["id"] = "u" + std::to_string(++uses_);
        used.emplace(name);
        run(templates_.named(name), arguments);
        --depth_;
    }

    std::string svg;
    std::set<std::string> used;

private:
    void run(const Block& block, Scope& scope) {
        for (const Statement& statement : block) {
            try {
                run(statement, scope);
            } catch (const DataError& error) {
                // The innermost statement names its line first; those around it find located_ set
                // and pass the error on as it is.
                if (std::exchange(located_, true)) throw;
                throw DataError(statement.origin + ": " + error.what());
            }
        }
    }

    void run(const Statement& statement, Scope& scope) {
        using enum Statement::Kind;
        switch (statement.kind) {
        case text: svg += statement.formula(scope).text() + '\n'; break;
        case param:
        case let: bind(statement, scope); break;
        case use: usePart(statement, scope); break;
        case loop: repeat(statement, scope); break;
        // Branches run in the same scope, so what a @let sets there lasts beyond the @end.
        case choice: run(statement.formula(scope).isTrue() ? statement.body : statement.otherwise, scope); break;
        }
    }

    // A name without a value stands for the value that it has around here.
    static Value valueOf(const Binding& binding, const Scope& scope) {
        return binding.value ? binding.value(scope) : scope[binding.name];
    }

    static void bind(const Statement& statement, Scope& scope) {
        // @let sets its names in any case. @param fills in what was not handed over, and looks at
        // this scope's own values alone, so a like name further out doesn't hide the default.
        for (const Binding& binding : statement.bindings)
            if (statement.kind == Statement::Kind::let || !scope.values.contains(binding.name))
                scope.values.insert_or_assign(binding.name, valueOf(binding, scope));
    }

    void usePart(const Statement& statement, const Scope& scope) {
        const std::string name = statement.formula(scope).text();
        Scope arguments{&scope};
        for (const Binding& binding : statement.bindings) {
            if (!templates_.takes(name, binding.name))
                throw DataError(name + " has no parameter '" + binding.name + "'");
            // Reckoned in the user's scope, so arguments don't see each other and x = x hands on
            // the user's own x.
            arguments.values[binding.name] = valueOf(binding, scope);
        }
        use(name, std::move(arguments));
    }

    void repeat(const Statement& statement, Scope& scope) {
        const Value items = statement.formula(scope);
        for (const Value& item : items.list()) {
            // Rounds share the scope as well: "@let y = y + 10" in the body goes from 0 to 30 in
            // three rounds, and the name keeps its last item.
            scope.values[statement.bindings[0].name] = item;
            run(statement.body, scope);
        }
    }

    const Templates& templates_;
    int depth_ = 0, uses_ = 0;
    bool located_ = false;  // the error under way names its line already
};

Templates::Templates(const Path& folder) {
    constexpr std::string_view extension = ".svg";
    for (const std::string& file : filesBelow(folder, extension)) {
        const std::string name = file.substr(0, file.size() - extension.size()), text = readSource(folder / file);
        // The text without comments lasts until the end of this statement, which is enough, since
        // formulas keep copies of their words.
        templates_[name] = Parser("templates/" + file, withoutComments(text)).all();
        // Made from the source with its comments, so a change in one counts too.
        digests_[name] = ::digestOf(text);
    }
}

bool Templates::takes(std::string_view name, std::string_view parameter) const {
    // Looks at the outermost statements alone: a @param inside @if or @for is not found.
    for (const Statement& statement : named(name))
        for (const Binding& binding : statement.bindings)
            if (statement.kind == Statement::Kind::param && binding.name == parameter) return true;
    return parameter == "w" || parameter == "h";
}

Templates::Drawing Templates::expand(std::string_view name, Scope arguments) const {
    Expansion expansion(*this);
    expansion.use(name, std::move(arguments));
    Drawing drawing{std::move(expansion.svg)};
    for (const std::string& used : expansion.used) drawing.used += used + '\n';
    return drawing;
}

std::string Templates::digestOf(std::string_view used) const {
    std::string digests;
    while (!used.empty()) {
        const auto found = digests_.find(takeUpTo('\n', used));
        // A template that has been removed changes the digest instead of throwing.
        digests += found != digests_.end() ? found->second : "gone";
    }
    return digests;
}

const Templates::Block& Templates::named(std::string_view name) const {
    const auto found = templates_.find(name);
    return found != templates_.end() ? found->second : throw DataError("unknown template '" + std::string(name) + "'");
}
