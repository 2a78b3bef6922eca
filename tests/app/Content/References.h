#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/Json.h"

// Follows what the registered tables name, by the rules in content/references/ (see the README there).
class References {
public:
    void addRules(const Json& rules);
    // A line for each value that leads nowhere, and for each rule that finds no value.
    std::vector<std::string> faults() const;

private:
    bool leadsTo(const std::string& value, const std::string& targets) const;
    bool leadsToOne(const std::string& value, const std::string& target) const;

    std::vector<Json::Member> rules_;
    std::map<std::string, std::string> named_;
};
