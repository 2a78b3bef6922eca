#pragma once

#include "app/Data/Player/UserModule.h"
#include "engine/scene/Node.h"

// The chooser's first body: the player's characters on all servers, three in a row. Calls back with the server of one
// that is tapped, when that is open.
class MyCharacterNode final : public Node {
public:
    explicit MyCharacterNode(Callback<const std::string&> onChosen) : onChosen_(std::move(onChosen)) {}

private:
    void init() override;

    Callback<const std::string&> onChosen_;
    std::vector<OwnCharacter> characters_;
};
