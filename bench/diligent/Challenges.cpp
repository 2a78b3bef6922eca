// The four challenge modes. Each has a function of its own, which plays what the day still offers there.

#include "Diligent.h"
#include "app/Data/Rules/OwnedCount.h"

void Diligent::faceTheChallenges() {
    face("stars", {"soul"}, [this] { callTheStars(); });
    face("palace", {}, [this] { enterThePalace(); });
    face("generals", {}, [this] { stormThePass(); });
    face("timed", {}, [this] { faceTheTimedTrial(); });
}

// Notes by how much his stock of those prizes has grown meanwhile.
void Diligent::face(const std::string& mode, const std::vector<std::string>& prizes,
                    const std::function<void()>& play) {
    std::map<std::string, int64_t> before;
    for (const std::string& prize : prizes) before[prize] = ComFunc::getNumById(prize);
    play();
    for (const auto& [prize, count] : before)
        diary_.challenges[mode].yields[prize] += ComFunc::getNumById(prize) - count;
}

// Counts a battle or call of that mode.
void Diligent::noteChallenge(const std::string& mode, bool won) {
    ++(won ? diary_.challenges[mode].wins : diary_.challenges[mode].losses);
}

void Diligent::callTheStars() {}

void Diligent::enterThePalace() {}

void Diligent::stormThePass() {}

void Diligent::faceTheTimedTrial() {}
