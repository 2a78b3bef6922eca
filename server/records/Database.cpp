/*
 * Keeps rows of text in one SQLite file. The constructor opens it, sets its locking and journal,
 * makes the table and prepares the statements that `write` uses again for each transaction.
 * Failures become exceptions through `check`. The statements are declared after the file's handle,
 * so they are finalized before it is closed.
 */
#include "server/records/Database.h"

#include <sqlite3.h>

namespace {

void orSay(const std::error_code& error) {
    if (error) throw std::runtime_error("The saved accounts can't be written: " + error.message() + ".");
}

std::string textIn(sqlite3_stmt* row, int column) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
    // A null column gives a null pointer, which std::string must not get; its length is 0. The
    // explicit length also keeps zero bytes within a text.
    return {text ? text : "", size_t(sqlite3_column_bytes(row, column))};
}

}  // namespace

void Database::Close::operator()(sqlite3* file) const {
    sqlite3_close(file);
}

void Database::Close::operator()(sqlite3_stmt* statement) const {
    sqlite3_finalize(statement);
}

Database::Database(const Path& file) : file_(open(file)) {
    // The first to touch the file keeps it until its end.
    run(prepare("PRAGMA locking_mode = EXCLUSIVE"));
    // Comes after the exclusive locking on purpose: SQLite then keeps the index of the log in its
    // own memory and needs no shared-memory file.
    run(prepare("PRAGMA journal_mode = WAL"));
    // With a write-ahead log, FULL syncs at each commit. With NORMAL, a power cut could undo the
    // last ones.
    run(prepare("PRAGMA synchronous = FULL"));
    run(
        prepare("CREATE TABLE IF NOT EXISTS saved (owner TEXT, name TEXT, text TEXT NOT NULL, "
                "PRIMARY KEY (owner, name)) WITHOUT ROWID"));
    begin_ = prepare("BEGIN");
    put_ = prepare("INSERT OR REPLACE INTO saved VALUES (?, ?, ?)");
    drop_ = prepare("DELETE FROM saved WHERE owner = ? AND name = ?");
    commit_ = prepare("COMMIT");
}

sqlite3* Database::open(const Path& file) {
    std::error_code error;
    create_directories(file.parent_path(), error);
    orSay(error);
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.c_str(), &opened);
    if (result == SQLITE_OK)
        permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, error);
    // SQLite may give a handle even when opening fails, and nothing owns it yet, so it is closed
    // before the checks below throw.
    if (result != SQLITE_OK || error) sqlite3_close(opened);
    check(result);
    orSay(error);
    return opened;
}

void Database::check(int result) {
    if (result == SQLITE_OK || result == SQLITE_DONE || result == SQLITE_ROW) return;
    if (result == SQLITE_BUSY)
        throw std::runtime_error("Another program is using these saved accounts: the game, or a server. End it first.");
    throw std::runtime_error(std::string("the saved accounts: ") + sqlite3_errstr(result));
}

Database::Statement Database::prepare(std::string_view sql) {
    sqlite3_stmt* prepared = nullptr;
    check(sqlite3_prepare_v3(file_.get(), sql.data(), int(sql.size()), SQLITE_PREPARE_PERSISTENT, &prepared, nullptr));
    return Statement(prepared);
}

// SQLITE_STATIC means that SQLite keeps pointers and makes no copies, so the texts must live until
// the step is done. Bindings outlast the reset, so each run has to pass all its values again.
void Database::run(const Statement& statement, std::initializer_list<std::string_view> values) {
    int place = 0;
    for (const std::string_view value : values)
        check(sqlite3_bind_text(statement.get(), ++place, value.data(), int(value.size()), SQLITE_STATIC));
    sqlite3_step(statement.get());
    // The reset reports the error of the step before it, so the step's own result isn't needed,
    // and it readies the statement for its next run.
    check(sqlite3_reset(statement.get()));
}

void Database::eachRow(const std::function<void(const Row&)>& visit) {
    const Statement all = prepare("SELECT owner, name, text FROM saved ORDER BY owner, name");
    int result = 0;
    while ((result = sqlite3_step(all.get())) == SQLITE_ROW)
        visit({textIn(all.get(), 0), textIn(all.get(), 1), textIn(all.get(), 2)});
    check(result);
}

void Database::write(const std::vector<Row>& rows) {
    if (rows.empty()) return;
    run(begin_);
    try {
        for (const Row& row : rows)
            row.text.empty() ? run(drop_, {row.owner, row.name}) : run(put_, {row.owner, row.name, row.text});
        run(commit_);
    } catch (...) {
        // Without this the transaction would stay open and the next BEGIN would fail. Its own
        // result is ignored, since SQLite may have rolled back already and the first error is the
        // one to tell.
        sqlite3_exec(file_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}
