#pragma once

#include <map>
#include <string>

#include "engine/base/Json.h"

// The registry of configuration tables, by their names without underscores ("cardconfig"). The check list fills it at
// every login. Most tables are read through `DICT`; those that it doesn't bind are read here. The session owns it.
class ConfigFunc {
public:
    Json getConfig(std::string_view name) const {
        const auto found = allConfigData.find(name);
        return found == allConfigData.end() ? Json() : found->second;
    }
    void setConfig(std::string_view name, const Json& table) { allConfigData[std::string(name)] = table; }

private:
    std::map<std::string, Json, std::less<>> allConfigData;
};
