/*
 * Shows a copy of the player's characters in a grid, or a note when there are none. A tap sends
 * that character's server through AreaLook::pick to the owner's callback.
 */
#include "app/scenes/UI/Login/MyCharacterNode.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/UI/Login/AreaLook.h"
#include "app/scenes/UI/Login/CharacterCellNode.h"

void MyCharacterNode::init() {
    characters_ = the<UserData>().getUserInfo().myserverlist_;
    const Ui ui = Ui::load(*this, "CSB/Logon/MyCharacterNode.csb");
    ui.show("noCharacter", characters_.empty());
    ui.grid<CharacterCellNode>(
        "characterList", {276, 190}, characters_, [this](auto& cell, const OwnCharacter& character) {
            cell.updateUI(&character);
            // The server is captured by itself, so the tap doesn't depend on the loop's reference.
            cell.onClick = [this, area = character.areaInfo] { AreaLook::pick(*area, onChosen_); };
        });
}
