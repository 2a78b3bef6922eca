#pragma once

#include "engine/base/Lock.h"
#include "engine/scene/Node.h"

// What fills the window: one entry of the director's stack. Screens go into its content, which has the design size
// and is centred in the window's height; only what must stay above a locked scene is added to the scene itself.
class Scene : public Node {
public:
    Scene();

    Node& content() const { return *content_; }
    Lock inputLock;  // while it is held, the content takes no touches

    // Follows the window's shape; the director calls it before the scene enters and when that shape changes.
    virtual void fit(Size visibleSize);

private:
    Node* content_;
};
