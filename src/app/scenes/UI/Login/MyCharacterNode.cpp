#include "app/scenes/UI/Login/MyCharacterNode.h"

#include "app/Data/Player/UserData.h"
#include "app/scenes/UI/Login/AreaLook.h"
#include "app/scenes/UI/Login/CharacterCellNode.h"
#include "engine/base/Services.h"
#include "engine/widgets/TableView.h"

namespace {

constexpr size_t cellsInRow = 3;
constexpr float rowHeight = 190;

}  // namespace

void MyCharacterNode::init() {
    characters_ = the<UserData>().getUserInfo().myserverlist_;
    const Layout ui = Layout::load(*this, "CSB/Logon/MyCharacterNode.csb");
    ui.get("noCharacter").visible = characters_.empty();
    Node& holder = ui.get("characterList");
    auto& list = holder.add<TableView>(holder.size, rowHeight);
    list.rowCount = [this] { return (characters_.size() + cellsInRow - 1) / cellsInRow; };
    list.onFill = [this](TableCell& cell, int row) { fillRow(cell, row); };
    list.reload();
}

void MyCharacterNode::fillRow(TableCell& cell, int row) {
    for (size_t column = 0; column < cellsInRow; ++column) {
        const bool isNew = column == cell.drawOrder().size();
        auto& node = isNew ? cell.add<CharacterCellNode>() : static_cast<CharacterCellNode&>(*cell.drawOrder()[column]);
        const size_t index = size_t(row) * cellsInRow + column;
        node.pos = {cell.size.width * (float(column) + 0.5f) / cellsInRow, rowHeight / 2};
        node.updateUI(index < characters_.size() ? &characters_[index] : nullptr);
        node.onClick = [this, index] { AreaLook::pick(*characters_[index].areaInfo, onChosen_); };
    }
}
