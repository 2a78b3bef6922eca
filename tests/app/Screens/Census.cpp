/*
 * Prints what a random player has covered, and beside it what he has missed. The counts come from
 * the struct's maps; the gaps are found by holding them against the server's routes and against
 * the screens that a scan of the source folder turns up. That scan reads plain text line by line,
 * so it depends on how the code is laid out.
 */
#include "app/Screens/Census.h"

#include <fstream>
#include <iostream>
#include <set>

#include "engine/base/Files.h"
#include "server/Routes.h"

namespace {

// The names in a line of code that follow a mark.
std::vector<std::string> namesAfter(std::string_view mark, std::string_view line) {
    std::vector<std::string> names;
    for (size_t at = line.find(mark); at != line.npos; at = line.find(mark, at)) {
        // Moves past the mark first, so that the next search can't find the same one again. From
        // `stage.open<BuyTicketLayer>()` the mark `open<` yields "BuyTicketLayer"; the name ends
        // at the first sign that is neither letter nor digit.
        at += mark.size();
        const auto end = std::find_if_not(line.begin() + long(at), line.end(), [](char c) { return std::isalnum(c); });
        names.emplace_back(line.begin() + long(at), end);
    }
    return names;
}

// All that `open` can open, as the code beside this build declares it.
std::set<std::string> screensOfTheGame() {
    std::map<std::string, std::string> bases;
    std::set<std::string> opened;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(programFolder() / "../../src/app")) {
        std::ifstream code(entry.path());
        for (std::string line; std::getline(code, line);) {
            const std::vector<std::string> names = namesAfter("class ", line), parents = namesAfter(" : public ", line);
            // Class and base must stand on one line that begins with "class ", and only the first
            // base counts.
            if (line.starts_with("class ") && !parents.empty()) bases[names.front()] = parents.front();
            for (const char* way : {"open<", "goOn<", "make<"})
                for (const std::string& name : namesAfter(way, line)) opened.insert(name);
        }
    }
    std::set<std::string> screens;
    for (const auto& [name, base] : bases) {
        // Climbs from base to base until it meets `CLayerBase` or a class whose own base isn't
        // known.
        std::string root = base;
        while (root != "CLayerBase" && bases.contains(root)) root = bases[root];
        // A class that others derive from is a screen only if some code opens it by name.
        const bool isOnlyABase = std::ranges::any_of(bases, [&](const auto& one) { return one.second == name; });
        if (root == "CLayerBase" && (!isOnlyABase || opened.contains(name))) screens.insert(name);
    }
    return screens;
}

}  // namespace

int64_t Census::allTaps() const {
    int64_t sum = 0;
    for (const auto& [role, count] : taps) sum += count;
    return sum;
}

void Census::print() const {
    Counts unsent, unseen;
    // A request that was only ever refused is listed here too, since `requests` counts the granted
    // ones.
    for (const auto& [request, handler] : allRoutes().handlers)
        if (const std::string method{Requests::methodOf(request)}; !requests.contains(method)) unsent[method] = 0;
    for (const std::string& screen : screensOfTheGame())
        if (!screens.contains(screen)) unseen[screen] = 0;
    for (const auto& [title, counts] : {std::pair{"requests granted", requests},
                                        {"requests never granted", unsent},
                                        {"refusals", refusals},
                                        {"screens seen", screens},
                                        {"screens never seen", unseen},
                                        {"ends of waves", waves},
                                        {"steps reached alone", steps},
                                        {"roles, and their taps", taps}}) {
        std::cout << counts.size() << ' ' << title << ":\n";
        for (const auto& [name, count] : counts) std::cout << "    " << name << " = " << count << '\n';
    }
    std::cout << allTaps() << " taps" << std::endl;
}
