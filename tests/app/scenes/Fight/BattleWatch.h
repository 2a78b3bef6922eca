#pragma once

#include <map>
#include <string>

class BaseSoldier;

// Looks at the running battle after each frame for what must never be: a unit out of its bounds, or one that is dead
// and doesn't go.
class BattleWatch {
public:
    std::string fault(double secondsPlayed);  // nothing when all is well

    double lull() const { return lull_; }                // the seconds since hit points or the state last changed
    double fingerprint() const { return fingerprint_; }  // of every frame's hit points

    static std::string field();  // who stands where, for a failure

private:
    std::string faultOf(const BaseSoldier&, double secondsPlayed);

    std::map<const BaseSoldier*, double> dying_;  // for so many seconds
    double lull_ = 0, lastSum_ = 0, fingerprint_ = 0;
};
