#pragma once

#include <functional>
#include <memory>

#include "server/records/Record.h"

// A map by text, in the order of its ids, for a state with many records: guilds, mails, cities. Each entry of a state's
// own `Rows` is saved as a row by itself; `Rows` further down are saved with what holds them. Copies share their
// entries until one of them changes some, so that copying, comparing and saving cost no more than what was changed:
//     struct Guilds { SAVED_AS("guilds") int64_t lastId = 0; Rows<Guild> all; RECORD(lastId, all) };
//     const Guild* guild = call.area().state<Guilds>().all.find(id);  // to read
//     call.area().state<Guilds>().all[id].level = 2;                  // to change or add
// Going through them is safe while they change: it shows them as they were at its start.
template <class T>
class Rows {
public:
    using mapped_type = T;
    using value_type = std::pair<const std::string, T>;
    class const_iterator;
    using iterator = const_iterator;

    const_iterator begin() const { return const_iterator(root_); }
    const_iterator end() const { return {}; }
    size_t size() const { return size_; }
    bool empty() const { return size_ == 0; }

    // Null when there is none.
    const T* find(std::string_view id) const {
        Node* node = root_.get();
        while (node && node->entry->first != id) node = node->towards(id).get();
        return node ? &node->entry->second : nullptr;
    }
    bool contains(std::string_view id) const { return find(id) != nullptr; }

    T& operator[](std::string_view id) {
        if (!contains(id)) {
            insert(root_, std::make_shared<Node>(std::make_shared<value_type>(id, T{})));
            ++size_;
        }
        std::shared_ptr<value_type>& entry = own(linkTo(id)).entry;
        if (entry.use_count() > 1) entry = std::make_shared<value_type>(*entry);
        return entry->second;
    }

    bool erase(std::string_view id) {
        if (!contains(id)) return false;
        Link& link = linkTo(id);
        const Link gone = link;  // perhaps `id` is its own
        link = joined(link->left, link->right);
        --size_;
        return true;
    }

    // Calls `visit(id, now, before)` for each entry that isn't shared with `before`, null where there is none.
    template <class F>
    void eachDifference(const Rows& before, F visit) const {
        compare(root_, before.root_, visit);
    }

private:
    // A search tree that is a heap of its ids' hashes as well. So its shape follows from its ids alone, and two copies
    // differ only along the ways to what was changed.
    struct Node;
    using Link = std::shared_ptr<Node>;
    struct Node {
        std::shared_ptr<value_type> entry;
        size_t hash;
        Link left{}, right{};

        explicit Node(std::shared_ptr<value_type> made)
            : entry(std::move(made)), hash(std::hash<std::string_view>{}(entry->first)) {}
        bool isAbove(const Node& other) const {
            return std::tie(hash, entry->first) > std::tie(other.hash, other.entry->first);
        }
        Link& towards(std::string_view id) { return id < entry->first ? left : right; }
    };

    // Only what no other copy holds is changed in place.
    static Node& own(Link& link) {
        if (link.use_count() > 1) link = std::make_shared<Node>(*link);
        return *link;
    }

    Link& linkTo(std::string_view id) {
        Link* link = &root_;
        while ((*link)->entry->first != id) link = &own(*link).towards(id);
        return *link;
    }

    static void insert(Link& tree, const Link& added) {
        const std::string& id = added->entry->first;
        if (tree && tree->isAbove(*added)) return insert(own(tree).towards(id), added);
        std::tie(added->left, added->right) = split(std::move(tree), id);
        tree = added;
    }

    // Those before `id`, and the others.
    static std::pair<Link, Link> split(Link tree, std::string_view id) {
        if (!tree) return {};
        Node& top = own(tree);
        if (top.entry->first < id) {
            auto [left, right] = split(std::exchange(top.right, nullptr), id);
            top.right = std::move(left);
            return {std::move(tree), std::move(right)};
        }
        auto [left, right] = split(std::exchange(top.left, nullptr), id);
        top.left = std::move(right);
        return {std::move(left), std::move(tree)};
    }

    static Link joined(Link left, Link right) {
        if (!left || !right) return left ? left : right;
        if (left->isAbove(*right)) {
            Node& top = own(left);
            top.right = joined(top.right, std::move(right));
            return left;
        }
        Node& top = own(right);
        top.left = joined(std::move(left), top.left);
        return right;
    }

    template <class F>
    static void compare(const Link& now, const Link& before, F& visit) {
        if (now == before) return;
        if (!now || (before && before->isAbove(*now))) {
            const auto [left, rest] = split(now, before->entry->first);
            compare(left, before->left, visit);
            visit(before->entry->first, static_cast<const T*>(nullptr), &before->entry->second);
            return compare(rest, before->right, visit);
        }
        const std::string& id = now->entry->first;
        const bool both = before && before->entry->first == id;
        const auto [left, rest] = both ? std::pair(before->left, before->right) : split(before, id);
        compare(now->left, left, visit);
        if (!both || before->entry != now->entry)
            visit(id, &now->entry->second, both ? &before->entry->second : nullptr);
        compare(now->right, rest, visit);
    }

    Link root_;
    size_t size_ = 0;
};

template <class T>
class Rows<T>::const_iterator {
public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = Rows::value_type;
    using difference_type = std::ptrdiff_t;
    using pointer = const value_type*;
    using reference = const value_type&;

    const_iterator() = default;
    explicit const_iterator(Link root) : root_(std::move(root)) { descend(root_.get()); }

    reference operator*() const { return *ahead_.back()->entry; }
    pointer operator->() const { return &**this; }
    const_iterator& operator++() {
        const Node* last = ahead_.back();
        ahead_.pop_back();
        descend(last->right.get());
        return *this;
    }
    const_iterator operator++(int) {
        const_iterator before = *this;
        ++*this;
        return before;
    }
    bool operator==(const const_iterator& other) const {
        return ahead_.empty() ? other.ahead_.empty() : !other.ahead_.empty() && ahead_.back() == other.ahead_.back();
    }

private:
    void descend(const Node* node) {
        for (; node; node = node->left.get()) ahead_.push_back(node);
    }

    Link root_;                       // what it goes through stays as it is
    std::vector<const Node*> ahead_;  // the next last
};

template <class T>
constexpr bool isRows = false;
template <class T>
constexpr bool isRows<Rows<T>> = true;

// Takes a row's name and what it holds now: no Json when it is gone.
using RowWriter = std::function<void(const std::string& name, const Json&)>;

// A record is saved as the row `name`, and its `Rows` as "name/field/id". This tells those that differ from `before`.
template <Record T>
void writeChanges(const std::string& name, const T& now, const T& before, const RowWriter& write) {
    std::vector<Json::Member> own;
    bool changed = false;
    eachFieldOfBoth(now, before, [&]<class F>(std::string_view key, const F& mine, const F& its) {
        if constexpr (isRows<F>) {
            mine.eachDifference(its, [&](const std::string& id, const auto* entry, const auto* old) {
                if (!entry || !old || !alike(*entry, *old))
                    write(name + '/' + std::string(key) + '/' + id, entry ? toJson(*entry) : Json());
            });
        } else {
            changed = changed || !alike(mine, its);
            own.push_back({std::string(key), toJson(mine)});
        }
    });
    if (changed) write(name, Json::object(own));
}

// `entry` is the row's name without the record's own. Answers whether all that the row holds was understood.
template <Record T>
bool readRow(T& record, std::string_view entry, const Json& saved) {
    if (!saved.exists()) return false;
    if (entry.empty()) {
        fromJson(saved, record);
        return holdsAllOf(toJson(record), saved);
    }
    const size_t slash = entry.find('/');
    bool understood = false;
    eachField(record, [&]<class F>(std::string_view key, F& field) {
        if constexpr (isRows<F>)
            if (slash != entry.npos && key == entry.substr(0, slash)) {
                auto& read = field[entry.substr(slash + 1)];
                fromJson(saved, read);
                understood = holdsAllOf(toJson(read), saved);
            }
    });
    return understood;
}
