#pragma once

#include <map>
#include <set>

#include "engine/base/Json.h"
#include "engine/scene/Node.h"

// Finds the named nodes of a loaded layout: a light handle on its root, which it doesn't own. Names are looked up as
// by `Node::seek`, the file's own nodes before whatever was added later; "a/b" is b inside a. content/layouts/README.md
// describes the files.
class Layout {
public:
    // Builds the layout of that name and adds its root to `parent`. Throws a DataError when it is missing or wrong.
    static Layout load(Node& parent, std::string_view name);

    Layout() = default;
    explicit Layout(Node& root, std::string_view file = {}) : root_(root), file_(file) {}

    explicit operator bool() const { return bool(root_); }  // false once the root is removed
    Node& root() const;

    // Nothing when there is no such node, or when the first of that name is of another kind.
    template <class T = Node>
    T* find(std::string_view path) const {
        return root_ ? dynamic_cast<T*>(seek(path)) : nullptr;
    }
    // Throws a DataError with the file and the name instead.
    template <class T = Node>
    T& get(std::string_view path) const {
        if (T* node = find<T>(path)) return *node;
        failToFind(path);
    }
    // `family<Sprite>("bigStar", 5)` gets "bigStar1" to "bigStar5".
    template <class T = Node>
    std::vector<T*> family(std::string_view prefix, int count, int first = 1) const {
        std::vector<T*> nodes;
        for (int i = 0; i < count; ++i) nodes.push_back(&get<T>(std::string(prefix) + std::to_string(first + i)));
        return nodes;
    }
    // A handle that looks only from that node on, for panels that repeat their names.
    Layout part(std::string_view path) const { return Layout(get(path), file_); }

protected:
    [[noreturn]] void failToFind(std::string_view path) const;

private:
    using Names = std::map<std::string, Weak<Node>, std::less<>>;

    Node* seek(std::string_view path) const;

    Weak<Node> root_;
    std::string file_;
    std::shared_ptr<const Names> names_;  // as loaded
};

// Reads layout files, each once, and builds their nodes. The name "CSB/A/X.csb", or "CSB/A/X", stands for the
// resource "CSB/A/X.json". A failure names the file, the node and the member.
class Layouts {
public:
    // Turns the key of a text that is written "@key" into what is shown. Without it the text stays as written.
    using Translate = std::function<std::string(std::string_view key)>;
    Translate translate;
    std::string font;        // of texts that name none
    std::string stylesFile;  // named as a layout is; it holds the styles by name

    Result<Owned<Node>> build(std::string_view name);
    Result<std::vector<std::string>> picturesOf(std::string_view name);  // sorted, each once; loads none of them
    void dropAll() { files_.clear(); }                                   // they are read anew, as after an update

    static std::string fileOf(std::string_view name);

private:
    Result<Json> read(std::string_view name);
    void collectPictures(const Json& node, std::set<std::string>& pictures, std::set<std::string>& parts);

    std::map<std::string, Json> files_;
};
