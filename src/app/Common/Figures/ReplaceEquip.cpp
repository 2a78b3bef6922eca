/*
 * Swaps the pictures on a figure's weapon bones for those of one weapon. `changeWeapon` checks
 * that the weapon has a picture for the main bone, then passes a fixed list of bone names to
 * `changeOneWeapon`, which skips the bones this figure lacks. A bone gets one whole picture, a run
 * of numbered frames, or frames that the animation picks from.
 */
#include "app/Common/Figures/ReplaceEquip.h"

#include "app/Data/Rules/Colors.h"
#include "engine/base/Format.h"
#include "engine/base/Services.h"
#include "engine/draw/Pictures.h"
#include "engine/figure/Bone.h"
#include "engine/figure/Figure.h"

namespace {

constexpr std::string_view mainBone = "wuqi";

// Empty when there is no such picture.
std::string weaponPicture(std::string_view wid, std::string_view name, const Json& frame = {}) {
    // The frame number follows the name directly: bone "wuqi03" with frame 4 is "wuqi034.png".
    std::string file = formatText("Img/Fight/weaponChange/%s/%s%s.png", wid, name, frame);
    return the<Pictures>().get(file) ? file : "";
}

// The animation's own keys choose among these.
void fillKeyedFrames(Bone& bone, std::string_view name, std::string_view wid) {
    for (int frame = 0; frame < 12; ++frame) {
        const std::string file = weaponPicture(wid, name, frame);
        // A gap gets the placeholder instead of being skipped, so that slot numbers still match
        // the frames.
        bone.setDisplay(frame, file.empty() ? IMG_PNINE : file);
        bone.select(frame);
    }
}

void force(Bone& bone, int slot, std::string_view file) {
    bone.setDisplay(slot, file);
    bone.force(slot);
}

void forceFrames(Bone& bone, std::string_view name, std::string_view wid) {
    for (int frame = 0; frame < 10; ++frame) {
        const std::string file = weaponPicture(wid, name, frame);
        // The first gap ends the run: with frames 0 to 2, slot 2 is forced last. With none, the
        // bone stays untouched.
        if (file.empty()) return;
        force(bone, frame, file);
    }
}

}  // namespace

void ReplaceEquip::changeWeapon(Figure& armature, std::string_view wid, std::string_view cid) {
    if (wid.empty() || weaponPicture(wid, mainBone).empty()) return;
    for (const char* bone : {"wuqi", "wuqi01", "wuqi02", "wuqi03", "wuqi04", "wuqi05", "wuqi20", "wuqicopy"})
        changeOneWeapon(armature, bone, wid);
    if (cid != "2" && cid != "2_card") return;
    for (const char* bone : {"FBwuqi", "FBwuqi01", "FBwuqi02", "FBwuqi03"}) changeOneWeapon(armature, bone, wid);
}

void ReplaceEquip::changeOneWeapon(Figure& armature, std::string_view name, std::string_view wid) {
    Bone* bone = armature.bone(name);
    if (!bone) return;
    if (name == "wuqi03") return fillKeyedFrames(*bone, name, wid);
    // "wuqi20" goes straight to numbered frames, and "wuqicopy" borrows the main bone's picture.
    const std::string whole = name == "wuqi20" ? "" : weaponPicture(wid, name == "wuqicopy" ? mainBone : name);
    if (whole.empty()) return forceFrames(*bone, name, wid);
    force(*bone, 1, whole);
}
