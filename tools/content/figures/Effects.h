#pragma once

#include "engine/base/Geometry.h"
#include "tools/content/Rows.h"
#include "tools/content/pictures/Formula.h"
#include "tools/content/pictures/Painter.h"

// Turns the rows of looks, effect figures and skills into figure files, and orders the pictures of their shapes.
// content/figures/skills/README.md describes the rows.
class Effects {
public:
    Effects(Painter&, const std::vector<Row>&);

    static bool takes(const Row&);

    // What the skills' rows change of their casters' own figures, as rows with "amends".
    const std::vector<Row>& amendments() const { return amendments_; }

    struct File {
        std::string name, origin, text;
    };
    std::vector<File> files() const;

private:
    // One picture in motion. Each channel's values are spread evenly over its life.
    struct Sprite {
        std::string display, bone;  // without a name, it takes a numbered bone
        double at = 0, life = 0;
        std::string ease;
        std::vector<Point> pos, scale, turn, fade;
    };
    struct Clip {
        std::vector<Sprite> sprites;
        Json events;
        double length = 0;
        bool loops = false;
    };
    struct Sheet {
        std::string origin;
        bool upright = false;  // as it is written, not turned to face left: for words
        std::map<std::string, Clip> clips;
    };
    struct Placing;

    void addFigure(const Row&);
    void addSkill(const Row&);
    Json castOf(const Json& row, const std::string& animation, const std::string& tone, Sheet& flourishes);
    Clip clipOf(const Json& entry, const std::string& tone);
    void addArt(Clip&, const Json& art, const Placing&);
    void addLook(Clip&, const Json& item, Placing);
    void addSpray(Clip&, const Json& spray, const Scope&, const Placing&);
    std::string displayOf(const std::string& shape, const std::string& tone, const Json& place);
    const Scope& scopeOf(const std::string& tone);
    Value valueOf(const Json&, const Scope&);
    void file(const std::string& figure, const Sheet&);
    static std::string textOf(const Sheet&);
    static void addTracks(std::string& text, const Sprite&, size_t display, double length);

    Painter& painter_;
    std::string origin_;  // of the row at hand
    std::map<std::string, Row> looks_;
    std::map<std::string, Json, std::less<>> shapes_;
    std::map<std::string, Scope> tones_;
    std::map<std::string, Formula> formulas_;
    std::map<std::string, std::string> displays_;  // by picture
    std::map<std::string, Sheet> sheets_;          // by figure
    std::vector<Row> amendments_;
};
