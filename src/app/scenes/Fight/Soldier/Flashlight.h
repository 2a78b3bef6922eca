#pragma once

class BaseSoldier;

// The moment before a super skill: the field darkens, its caster grows and shines, and everybody else stands still. The
// unit owns it.
class Flashlight {
public:
    explicit Flashlight(BaseSoldier& owner) : owner_(owner) {}

    void showFlashlight(bool bMieRunning, bool bAoRunning);
    void end();

private:
    BaseSoldier& owner_;
    bool bFlash_ = false, bMiePause_ = false;
};
