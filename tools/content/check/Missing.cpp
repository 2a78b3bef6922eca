/*
 * Looks through code and data for literals that name a text, table, sound or file, and reports
 * those that the project or its built resources lack. The stock of what exists is gathered once,
 * then each source is read and its literals are put to one of two tests. Code is judged by the
 * call around a literal, data by the literal alone.
 */
#include "tools/content/check/Missing.h"

#include "tools/content/Work.h"
#include "tools/content/check/Literals.h"
#include "tools/content/texts/Converter.h"

namespace {

constexpr std::string_view resourceEndings[] = {".png", ".jpg", ".csb", ".ExportJson", ".plist", ".mp3", ".wav"};

// The functions that take a sound by its bare name, with their folders.
constexpr std::pair<std::string_view, std::string_view> soundPlayers[] = {
    {"playUIEffect(", "sound/ui/"},
    {"playFightEffect(", "sound/fight/"},
    {"playNorEffect(", "otherRes/sound/effect/"},
};

class Stock {
public:
    Stock(const Path& project, const Path& res)
        : content_(project / "content"),
          files_(filesBelow(res)),
          texts_(textsOf(content_, "en")),
          absent_((*readJsonFile(content_ / "wanted.json"))["absent"]) {}

    // What kind of thing the literal names in vain; empty when all is well.
    std::string_view lackInCode(const Literal& literal) const {
        const std::string name(literal.text);
        if (literal.isArgumentOf("getLanText(") || literal.isArgumentOf("getLanTable("))
            return texts_[name].exists() ? "" : "text";
        if (literal.isArgumentOf("= table(") || literal.isArgumentOf("getConfig("))
            return exists(content_ / "tables" / (name + ".json")) ? "" : "table";
        // `playUIEffect("tap")` asks for sound/ui/tap.mp3.
        for (const auto& [opening, folder] : soundPlayers)
            if (literal.isArgumentOf(opening)) return has(std::string(folder) + name + ".mp3") ? "" : "sound";
        // From here on the literal is no argument of a known call, so only its ending can show
        // that it names a file.
        if (!isFileName(name) || has(name)) return "";
        // The code may put a folder before a name, and anything before a part of one.
        const bool isPart = literal.before.ends_with('+') || name.starts_with('_') || name.starts_with('/');
        // The slash makes a whole name match from the start of a path part: "a.png" fits
        // "ui/a.png" but not "ui/ba.png". A part, as in `folder + "a.png"`, fits both.
        return hasOneEnding(isPart ? name : "/" + name) ? "" : "file";
    }

    std::string_view lackInData(const Literal& literal) const {
        const std::string name(literal.text);
        // "@title" asks for the text "title". With "@@" in front it is no key and is tested as a
        // file name like the rest.
        if (name.starts_with('@') && !name.starts_with("@@")) return texts_[name.substr(1)].exists() ? "" : "text";
        return isFileName(name) && !has(name) ? "file" : "";
    }

    const std::vector<std::string>& files() const { return files_; }

private:
    bool isFileName(const std::string& text) const {
        // A bare ".png" is an ending that code compares or appends, not a file. Names with a '%'
        // are patterns to be filled in, and those listed as absent are let pass.
        const auto ends = [&](std::string_view ending) { return text.ends_with(ending) && text != ending; };
        return std::ranges::any_of(resourceEndings, ends) && text.find('%') == text.npos && !absent_[text].exists();
    }

    static std::string stored(const std::string& name) {
        // Layouts are named with .csb but looked up among the built files as .json.
        return name.ends_with(".csb") ? Path(name).replace_extension(".json").string() : name;
    }

    // This needs the sorted order in which `filesBelow` gives the names.
    bool has(const std::string& name) const { return std::ranges::binary_search(files_, stored(name)); }

    bool hasOneEnding(const std::string& name) const {
        const std::string ending = stored(name);
        return std::ranges::any_of(files_, [&](const std::string& file) { return file.ends_with(ending); });
    }

    // It stays the first member: members are initialized in this order, and the texts and the
    // absent names are read through it.
    Path content_;
    std::vector<std::string> files_;  // sorted
    Json texts_, absent_;
};

}  // namespace

std::vector<std::string> missingContent(const Path& project, const Path& res) {
    const Stock stock(project, res);
    std::vector<std::string> lines;
    const auto scan = [&](const Path& folder, const std::string& file, auto lackOf) {
        // The literals are views into `source`, which must outlive the loop.
        const std::string source = readSource(folder / file);
        for (const Literal& literal : literalsIn(source))
            if (const std::string_view kind = std::invoke(lackOf, stock, literal); !kind.empty())
                lines.push_back(file + ":" + std::to_string(literal.line) + ": no " + std::string(kind) + " \"" +
                                std::string(literal.text) + '"');
    };
    for (const std::string& file : filesBelow(project / "src")) scan(project, "src/" + file, &Stock::lackInCode);
    scan(project, "content/wanted.json", &Stock::lackInData);
    for (const std::string& file : filesBelow(project / "content/layouts", ".json"))
        scan(project, "content/layouts/" + file, &Stock::lackInData);
    // Of the built files only these two kinds are read, and their lines give the path below `res`.
    for (const std::string& file : stock.files())
        if (file.ends_with(".ExportJson") || file.ends_with(".plist")) scan(res, file, &Stock::lackInData);
    return lines;
}
