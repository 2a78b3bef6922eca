// Accounts and areas were files of JSON before there was a database. They are taken over as they are found, and then
// kept aside; one that can't be read whole stays where it is.

#include "engine/base/Log.h"
#include "server/Accounts.h"

namespace {

constexpr char journalFile[] = "journal";

void orThrow(const Status& status) {
    if (!status) throw std::runtime_error(status.error());
}

// A change of several files was written to a journal first. One that was cut short has happened all the same.
void finishJournal(const Path& folder) {
    if (!readFile(folder / journalFile)) return;
    for (const auto& [name, record] : readJsonFile(folder / journalFile)->members()) {
        if (!staysInside(name)) throw std::runtime_error("the journal names a file outside its folder");
        orThrow(writeFile(folder / name, record.dump(), Readers::ownerOnly));
    }
    std::filesystem::remove(folder / journalFile);
}

// Receipts were a list, each with its answer as text.
Json withNumberedReceipts(const Json& saved) {
    if (!saved["receipts"].isArray()) return saved;
    std::vector<Json::Member> numbered;
    for (const Json& receipt : saved["receipts"].items()) {
        const Json data = receipt["data"];
        numbered.push_back({numberId(int64_t(numbered.size()) + 1),
                            receipt.with("data", data.isText() ? Json::parse(data.toText()) : data)});
    }
    return saved.with("receipts", Json::object(numbered));
}

}  // namespace

void Accounts::takeOverFiles(const Path& folder) {
    finishJournal(folder);
    takeOverFiles(folder, "", &Account::uid, accounts_);
    takeOverFiles(folder, "areas", &Area::id, areas_);
}

template <class T>
void Accounts::takeOverFiles(const Path& folder, const char* below, std::string T::*id, const ById<T>& known) {
    std::error_code missing;
    std::vector<Path> files;
    for (const Path& file : std::filesystem::directory_iterator(folder / below, missing))
        if (file.extension() == ".json") files.push_back(file);

    for (const Path& file : files) {
        const Json saved = withNumberedReceipts(Json::parse(readFile(file).value_or("")));
        T read, named;
        named.*id = file.stem();
        fromJson(saved, read);
        read.readStates(saved);
        if (read.*id != named.*id || !holdsAllOf(Accounts::saved(read), saved)) {
            leaveAlone(ownerOf(named), saved);
            continue;
        }
        if (!known.contains(read.*id)) keep(read);
        const Path aside = folder / "before-the-database" / below;
        create_directories(aside);
        rename(file, aside / file.filename());
    }
}
