#pragma once

#include "engine/scene/Node.h"

// Anything that a finger clicks, and that code can click in the finger's place.
class Control : public Node {
public:
    Callback<> onClick;
    virtual void triggerTouch() { onClick(); }  // clicks at once, enabled or not
};
