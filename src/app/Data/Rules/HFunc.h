#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "engine/base/Services.h"

class Node;

// Small helpers that all rooms share.
namespace HFunc {

int64_t getSWNumber(double);  // rounds half up: 2.5 to 3, -2.5 to -2

// Stuff ids.
int64_t checkCidInt(std::string_view id);         // "12_card": 12
std::string getFightCid(std::string_view id);     // "12_card": "12"; ids of other kinds stay
std::string getArmatureCid(std::string_view id);  // the same, as the name of a figure
std::string getCVCid(std::string_view id);        // names voice files: as above, and "1_leader": "a01"

// Leaders and their animation ids.
std::string getLeaderArmId(std::string_view id, std::optional<std::string_view> animation = {});  // "2_leader": "a02"
std::string getDefaultLeaderIdByAnimId(std::string_view animId);  // a fashion's "a13": "a01"
std::string convertArmLeaderId(std::string_view animId);          // "a01" to "a04": "1_leader" to "4_leader"
// A fashion that the item store doesn't know changes nothing.
std::string getLeaderAnimIdByFashion(std::string_view leaderId, std::string_view fashionId, std::string_view form);
std::string getMyLeaderArmId();  // without the fashion
std::string getMyLeaderAnimIdByFashion();
std::string getMyLeaderWeaponId();  // what that figure holds: the god weapon in use, or the fashion's own

// Random draws, both ends included.
int64_t random(int64_t x, int64_t y);
std::vector<int64_t> getNNumRandom(int64_t x, int64_t y, size_t n);  // up to n different ones, as drawn
template <class List>
List& randomArr(List& list) {
    the<Random>().shuffle(list);
    return list;
}

// Tables and lists.
inline bool getTableBEmpty(const Json& table) {
    return table.empty();
}
std::optional<Json::Member> getTableOneValue(const Json& table);  // the first; a list's has the key "1"

template <class T, class Value>
void removeTableEleByValue(std::vector<T>& list, const Value& value) {
    if (const auto first = std::find(list.begin(), list.end(), value); first != list.end()) list.erase(first);
}

// `test` gets each element with the index that it has by then.
template <class T, class Test>
void removeTabelEle(std::vector<T>& list, Test test) {
    for (size_t i = 0; i < list.size();) {
        if (test(list[i], i))
            list.erase(list.begin() + ptrdiff_t(i));
        else
            ++i;
    }
}

// Of equal elements the last stays.
template <class T>
void removeTableOverlay(std::vector<T>& list) {
    removeTabelEle(list, [&](const T& element, size_t i) {
        return std::find(list.begin() + ptrdiff_t(i) + 1, list.end(), element) != list.end();
    });
}

// Battles.
template <class Unit>
bool isSoldierValid(const Unit* unit) {
    return unit && !unit->initId.empty() && !unit->getBDead();
}
double worldTimeScale();  // 1 in a new session
void setWorldTimeScale(double factor);

// Nodes.
void setGray(Node&);
void removeGray(Node&);
void setAllGray(Node&);  // and all below it
void setPause(Node&);    // and all below it
void setResume(Node&);
inline bool isccpEqual(std::optional<Point> a, std::optional<Point> b) {
    return a && a == b;
}

}  // namespace HFunc
