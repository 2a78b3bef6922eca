/*
 * Builds a scene around one content layer, which lets no touch below it while the scene's lock is
 * held.
 */
#include "engine/scene/Scene.h"

#include "engine/scene/Director.h"

namespace {

class Content final : public Layer {
public:
    explicit Content(const Lock& lock) : lock_(lock) {}

private:
    bool letsTouchBelow(const Touch&) override { return !lock_.held(); }

    const Lock& lock_;
};

}  // namespace

Scene::Scene() : content_(&add<Content>(inputLock)) {
    const Director* director = theIfAny<Director>();
    Scene::fit(director ? director->visibleSize() : designSize);
}

void Scene::fit(Size visibleSize) {
    size = visibleSize;
    // A window 100 points taller than the design lifts the content by 50; a shorter one lowers it.
    content_->pos.y = (visibleSize.height - designSize.height) / 2;
}
