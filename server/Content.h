#pragma once

#include <map>

#include "server/services/ServedTables.h"

// What the server reads from the resource folder, each file when it is first needed: the configuration tables, which
// it shares with the client and offers for download, and the files that only it knows ("server/areas.json").
class Content {
public:
    explicit Content(const Path& resources)
        : resources_(resources), served_(resources), checkList_(served_.checkList()) {}

    const Path& resources() const { return resources_; }
    const Json& checkList() const { return checkList_; }  // from a table's listed name to the digest of its text
    std::optional<std::string> tableText(std::string_view listedName) const;
    Json table(std::string_view name) const;  // by its name without underscores; nothing when there is none
    Json own(std::string_view name) const;    // throws when there is none

    // Serves something else than what was shipped, as an operator's server does after a change.
    void replaceTable(const std::string& listedName, std::string text);
    void replaceOwn(const std::string& name, const Json& json) { own_[name] = json; }

private:
    Path resources_;
    ServedTables served_;
    Json checkList_;
    std::map<std::string, std::string, std::less<>> replaced_;
    mutable std::map<std::string, Json, std::less<>> tables_, own_;
};
