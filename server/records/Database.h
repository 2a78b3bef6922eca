#pragma once

#include <functional>
#include <memory>

#include "engine/base/Files.h"

struct sqlite3;
struct sqlite3_stmt;

// The one file of the server's records: rows of text, known by their owner and their name. It belongs to one program at
// a time, and to those alone who may read the player's own files. All of it throws, with a sentence, when it fails.
class Database {
public:
    struct Row {
        std::string owner, name;
        std::string text;  // empty: the row is gone
    };

    explicit Database(const Path& file);

    // By owner, and by name within it.
    void eachRow(const std::function<void(const Row&)>& visit);
    // All of them or none. Once this returns, they outlast a kill and a power cut.
    void write(const std::vector<Row>&);

private:
    struct Close {
        void operator()(sqlite3*) const;
        void operator()(sqlite3_stmt*) const;
    };
    using Statement = std::unique_ptr<sqlite3_stmt, Close>;

    static sqlite3* open(const Path& file);
    static void check(int result);
    Statement prepare(std::string_view sql);
    void run(const Statement&, std::initializer_list<std::string_view> values = {});

    std::unique_ptr<sqlite3, Close> file_;
    Statement begin_, put_, drop_, commit_;
};
