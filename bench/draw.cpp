// Draws one of the peers' two scenes through ordinary nodes and prints its row of their table.

#include <GLES2/gl2.h>

#include <cstring>
#include <ctime>

#include "BenchEngine.h"
#include "engine/device/Window.h"
#include "engine/draw/Image.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Fonts.h"
#include "engine/text/Label.h"

// It has a `Scene` of its own. What it includes is included above.
namespace peers {
#include <scene.h>
}

namespace {

// The image sets the length of the copy, so the peers' pixels must be at least as many, in the
// byte layout of Color.
Picture pictureOf(int texture, int width, int height) {
    Image image(width, height);
    std::memcpy(static_cast<void*>(image.pixels.data()), peers::pixels(texture, width, height).data(),
                image.pixels.size() * sizeof(Color));
    return Picture(std::move(image));
}

// The peers count y downwards.
Point fromTop(float x, float y) {
    return {x, peers::H - y};
}

Label& addLabel(Node& parent, const std::string& text, Point topLeft) {
    Label& label = parent.add<Label>(text, TextStyle{.font = "bench", .size = peers::FONT_SIZE});
    label.anchor = {0, 1};
    label.pos = topLeft;
    return label;
}

// init() builds the nodes once; show() then only moves them and renews texts, so init() must have
// run first.
class PeerScene final : public Node {
public:
    explicit PeerScene(const std::string& which) : scene_(which) {}

    void show(int frame) {
        for (int i = 0; i < scene_.sprites; ++i) {
            const peers::Place place = scene_.place(i, frame);
            Sprite& sprite = *sprites_[size_t(i)];
            sprite.pos = fromTop(place.x, place.y);
            sprite.rotation = place.degrees;
            // Alpha must lie between 0 and 1 to fit the byte. The cast drops the fraction: 0.5
            // gives 127.
            sprite.opacity = uint8_t(place.alpha * 255);
        }
        // Without a city rows_ stays null and labels_ empty, so nothing below may run.
        if (!scene_.city) return;
        for (int i = 0; i < peers::LABELS; ++i)
            if (peers::labelChanges(i)) labels_[size_t(i)]->setText(peers::labelText(i, frame));
        // One move of the parent scrolls all rows. Its y counts up from the list's lower edge: a
        // first row at LIST.y gives LIST.h, the list's top.
        rows_->pos.y = float(peers::LIST.y + peers::LIST.h - peers::rowY(0, frame));
    }

private:
    void init() override {
        std::vector<Picture> pictures;
        for (int i = 0; i < scene_.textures; ++i) pictures.push_back(pictureOf(i, scene_.size, scene_.size));
        for (int i = 0; i < scene_.sprites; ++i)
            sprites_.push_back(&add<Sprite>(pictures[size_t(i % scene_.textures)]));
        if (!scene_.city) return;
        for (int i = 0; i < peers::LABELS; ++i)
            labels_.push_back(&addLabel(*this, peers::labelText(i, 0), fromTop(peers::labelX(i), peers::labelY(i))));
        addList();
    }

    void addList() {
        Node& list = add<Node>();
        // The lower left corner, as LIST.y + LIST.h is the bottom edge when y counts downwards.
        list.pos = fromTop(peers::LIST.x, peers::LIST.y + peers::LIST.h);
        list.size = {peers::LIST.w, peers::LIST.h};
        list.clips = true;
        rows_ = &list.add<Node>();
        const Picture skin = pictureOf(peers::ROW_TEXTURE, peers::ROW_W, peers::ROW_H);
        for (int i = 0; i < peers::ROWS; ++i) {
            Sprite& row = rows_->add<Sprite>(skin);
            row.anchor = {0, 1};
            row.pos = {0, -i * peers::ROW_STEP};
            addLabel(row, peers::rowText(i), {10, peers::ROW_H - 10});
        }
    }

    peers::Scene scene_;
    std::vector<Sprite*> sprites_;
    std::vector<Label*> labels_;
    Node* rows_ = nullptr;
};

}  // namespace

int main(int argc, char** argv) {
    // Without an argument this is the program's own name, which ends in the usage line.
    const char* which = argv[argc - 1];
    if (which != std::string_view("sprites") && which != std::string_view("city"))
        return std::fputs("usage: draw sprites|city\n", stderr), 2;

    BenchEngine engine;
    if (const Status opened = the<Window>().open(); !opened) return std::fputs(opened.error().c_str(), stderr), 1;
    // The labels ask for the font "bench", so the alias has to stand before the scene makes them.
    // Without a font file it means "sans".
    the<Fonts>().alias("bench", peers::fontFile() ? peers::fontFile() : "sans");
    PeerScene& scene = engine.root().add<PeerScene>(which);
    // Presenting is the loop's step, so it falls between one frame's end() and the next begin().
    // Once end() returns false the program leaves without presenting that last frame.
    for (peers::Meter meter{"Kingdoms", which};; the<Window>().present()) {
        meter.begin();
        scene.show(meter.frame);
        engine.step(BenchEngine::frameTime);
        *engine.draw();
        if (!meter.end()) return 0;
    }
}
