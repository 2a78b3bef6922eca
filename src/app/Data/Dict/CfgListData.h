#pragma once

#include <string>
#include <vector>

#include "engine/base/Files.h"
#include "engine/base/Weak.h"

// Decides at every login, table by table, between the shipped copy, the cached copy and a download: the server's check
// list names each table with the MD5 of its text. The session owns it.
class CfgListData : public virtual Mortal {
public:
    CfgListData();

    void setBaseData(const Json& checkList) { configList = checkList.isObject() ? checkList : Json::object(); }

    // Registers every table of which the device has exactly the listed version, and answers the names of the others.
    std::vector<std::string> getNeedUpdateList();
    // Registers a downloaded table and caches it for the next login. Fails when the body is no table.
    Status takeDownload(const std::string& name, std::string_view body);

    // Registers a table under its list name without the underscores.
    static void readConfig(std::string name, const Json& table);
    // Whether the folder is there or could be made.
    static bool checkDirOK(const Path&);

private:
    void cache(std::string_view name, std::string_view text) const;

    Json configList = Json::object();
};
