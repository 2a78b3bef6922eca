#include "engine/widgets/Layout.h"

#include <set>

#include "engine/base/Files.h"
#include "engine/base/Services.h"
#include "engine/widgets/LayoutNodes.h"

namespace {

void collectPictures(const Json& node, std::set<std::string>& pictures) {
    if (node["picture"].isText()) pictures.insert(node["picture"].toText());
    for (const Json& child : node["children"].items()) collectPictures(child, pictures);
}

}  // namespace

Layout Layout::load(Node& parent, std::string_view name) {
    return Layout(parent.add(*the<Layouts>().build(name)), Layouts::fileOf(name));
}

Node& Layout::root() const {
    if (!root_) throw std::logic_error("the layout " + file_ + " is not loaded, or was removed");
    return *root_;
}

void Layout::failToFind(std::string_view path) const {
    const std::string node = "node \"" + std::string(path) + "\"";
    throw DataError(file_ + ": " + (root().seek(path) ? "the " + node + " is of another kind" : "there is no " + node));
}

std::string Layouts::fileOf(std::string_view name) {
    if (name.ends_with(".csb")) name.remove_suffix(4);
    return std::string(name) + ".json";
}

Result<Json> Layouts::read(std::string_view name) {
    const std::string file = fileOf(name);
    if (const auto known = files_.find(file); known != files_.end()) return known->second;
    Result<Json> json = the<Files>().readJson(file);
    if (!json) return json;
    if (!json->isObject()) return Failure{file + ": a layout is one node, in braces"};
    return files_[file] = *json;
}

Result<Owned<Node>> Layouts::build(std::string_view name) {
    try {
        return buildLayoutNodes(*read(name), translate);
    } catch (const DataError& error) {
        return Failure{error.what()};
    }
}

Result<std::vector<std::string>> Layouts::picturesOf(std::string_view name) {
    const Result<Json> json = read(name);
    if (!json) return Failure{json.error()};
    std::set<std::string> pictures;
    collectPictures(*json, pictures);
    return std::vector(pictures.begin(), pictures.end());
}
