/*
 * Darkens a node through its tint and keeps one lock sprite among its children, found again by its
 * name. showLittleLock makes that child at its first call, even with `locked` false; the two
 * setters only change a lock that exists.
 */
#include "app/Common/Icons/LittleLock.h"

#include "engine/draw/Sprite.h"

namespace {

constexpr std::string_view lockName = "littleLock";

Node& lockOf(Node& node) {
    if (Node* lock = node.childByName(lockName)) return *lock;
    Sprite& lock = node.add<Sprite>("IMGUI/Common/littleLock.png");
    lock.name = lockName;
    lock.z = 2000;
    return lock;
}

}  // namespace

void ComFunc::showLittleLock(Node* node, Point position, bool locked, float scale) {
    if (!node) return;
    // Unlocking writes plain white, not the tint that the node had before.
    node->tint = locked ? Color{100, 100, 100} : Color{255, 255, 255};
    Node& lock = lockOf(*node);
    lock.setScale(scale);
    lock.pos = position;
    lock.visible = locked;
}

void ComFunc::lockSetPosition(Node& node, Point position) {
    if (Node* lock = node.childByName(lockName)) lock->pos = position;
}

void ComFunc::lockSetShow(Node& node, bool shown) {
    if (Node* lock = node.childByName(lockName)) lock->visible = shown;
}
