#pragma once

#include <map>
#include <string>

#include "engine/base/Json.h"
#include "engine/base/Log.h"

// What the stores that hold one object for each row of a table are written with. The objects stay where they are for
// the whole session.
template <class T>
using Catalogue = std::map<std::string, T, std::less<>>;

// Builds the objects, unless that has been done. A row that is wrong is logged and left out.
template <class T>
Catalogue<T>& builtOnce(Catalogue<T>& objects, const Json& table) {
    if (!objects.empty()) return objects;
    table.eachMember([&](std::string_view id, const Json&) {
        try {
            objects.try_emplace(std::string(id), id);
        } catch (const DataError& error) {
            logError(error.what());
        }
    });
    return objects;
}

// The object of an id, or null.
template <class Map>
auto* findIn(Map& objects, std::string_view id) {
    const auto found = objects.find(id);
    return found == objects.end() ? nullptr : &found->second;
}

inline void logUnknownId(std::string_view id) {
    logWarning("the tables lack \"" + std::string(id) + "\": skipped");
}

// Hands each member of a reply's block to the object of its id. An id that the tables lack is logged and skipped.
template <class T>
void updateEach(Catalogue<T>& objects, const Json& block) {
    block.eachMember([&](std::string_view id, const Json& value) {
        if (T* object = findIn(objects, id))
            object->update(value);
        else
            logUnknownId(id);
    });
}

// The count of a counted object; 0 for none.
template <class T>
int64_t countOf(const T* object) {
    return object ? object->num_ : 0;
}
