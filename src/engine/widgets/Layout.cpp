/*
 * Loads layouts and finds their nodes. `Layouts` reads a file into a cache of JSON, and `build`
 * hands that JSON to `buildLayoutNodes` along with styles and a reader for nested layouts, which
 * uses the same cache. `Layout::load` adds the finished tree to its parent and then indexes the
 * names in it, so the index holds the nodes as loaded. Lookups try this index first and fall back
 * on a live search from the root.
 */
#include "engine/widgets/Layout.h"

#include "engine/base/Files.h"
#include "engine/base/Services.h"
#include "engine/widgets/LayoutNodes.h"

namespace {

// In the order of `Node::seek`.
template <class Names>
void collectNames(const Node& node, Names& names) {
    // Direct children are entered before anything deeper, and `try_emplace` keeps the first node
    // of a name, so a repeated name means the shallower node under the same parent.
    for (const auto& child : node.drawOrder())
        if (!child->name.empty()) names.try_emplace(child->name, *child);
    for (const auto& child : node.drawOrder()) collectNames(*child, names);
}

}  // namespace

Layout Layout::load(Node& parent, std::string_view name) {
    Layout layout(parent.add(*the<Layouts>().build(name)), Layouts::fileOf(name));
    if (!layout) return layout;
    // The root goes in first, so its own name wins over a descendant's.
    Names names{{layout.root().name, layout.root()}};
    collectNames(layout.root(), names);
    layout.names_ = std::make_shared<const Names>(std::move(names));
    return layout;
}

// The index answers for the first step of the path, and `Node::seek` for the rest: "shop/buy"
// finds "shop" here and then seeks "buy" beneath it. A node that has been removed leaves an empty
// weak reference, which sends the whole path to the live search.
Node* Layout::seek(std::string_view path) const {
    const size_t slash = path.find('/');
    if (names_ && !path.empty())
        if (const auto known = names_->find(path.substr(0, slash)); known != names_->end() && known->second)
            return slash == path.npos ? known->second.get() : known->second->seek(path.substr(slash + 1));
    return root().seek(path);
}

Node& Layout::root() const {
    if (!root_) throw std::logic_error("the layout " + file_ + " is not loaded, or was removed");
    return *root_;
}

// Seeks again without a type to tell the two failures apart: a node that is found now must have
// failed the cast in `find`.
void Layout::failToFind(std::string_view path) const {
    const std::string node = "node \"" + std::string(path) + "\"";
    throw DataError(file_ + ": " + (seek(path) ? "the " + node + " is of another kind" : "there is no " + node));
}

std::string Layouts::fileOf(std::string_view name) {
    // Both spellings of a name end as one key of `files_`, so a layout isn't cached twice.
    if (name.ends_with(".csb")) name.remove_suffix(4);
    return std::string(name) + ".json";
}

Result<Json> Layouts::read(std::string_view name) {
    const std::string file = fileOf(name);
    // Successful reads alone are stored; a file that failed is tried again at the next call.
    if (const auto known = files_.find(file); known != files_.end()) return known->second;
    Result<Json> json = the<Files>().readJson(file);
    if (!json) return json;
    if (!json->isObject()) return Failure{file + ": a layout is one node, in braces"};
    return files_[file] = *json;
}

Result<Owned<Node>> Layouts::build(std::string_view name) {
    try {
        // A failed read surfaces as a DataError at the star, and the catch below turns it back
        // into a Failure with the same text.
        const Json styles = stylesFile.empty() ? Json() : *read(stylesFile);
        return buildLayoutNodes(*read(name), {translate, font, styles, [this](auto part) { return read(part); }});
    } catch (const DataError& error) {
        return Failure{error.what()};
    }
}

Result<std::vector<std::string>> Layouts::picturesOf(std::string_view name) {
    const Result<Json> json = read(name);
    if (!json) return Failure{json.error()};
    std::set<std::string> pictures, parts;
    collectPictures(*json, pictures, parts);
    return std::vector(pictures.begin(), pictures.end());
}

// `parts` holds the layouts already entered. It spares a second walk through a shared part and
// ends the recursion when layouts take each other in. A part that can't be read adds nothing here;
// `build` is what reports it.
void Layouts::collectPictures(const Json& node, std::set<std::string>& pictures, std::set<std::string>& parts) {
    if (node["picture"].isText()) pictures.insert(node["picture"].toText());
    for (const char* key : {"children", "set"})
        for (const Json& inner : node[key].items()) collectPictures(inner, pictures, parts);
    if (!node["layout"].isText() || !parts.insert(node["layout"].toText()).second) return;
    if (const Result<Json> part = read(node["layout"].toText())) collectPictures(*part, pictures, parts);
}
