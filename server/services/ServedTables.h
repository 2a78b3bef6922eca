#pragma once

#include "engine/base/Files.h"

// The configuration tables as a server hands them out: the very texts that the shipped set holds enciphered. The
// content tool writes them.
class ServedTables {
public:
    static constexpr std::string_view checkListFile = "server/check_list.json";
    static constexpr std::string_view folder = "server/tables/";

    explicit ServedTables(Path res = programFolder() / "res")
        : res_(std::move(res)), checkList_(*readJsonFile(res_ / checkListFile)) {}

    // The MD5 of each table's text, by the table's name.
    const Json& checkList() const { return checkList_; }
    // Nothing for a name that the list lacks.
    std::optional<std::string> text(std::string_view name) const {
        return checkList_[name].exists() ? readFile(res_ / folder / name) : std::nullopt;
    }

private:
    Path res_;
    Json checkList_;
};
