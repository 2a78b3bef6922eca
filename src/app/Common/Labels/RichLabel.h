#pragma once

#include "engine/text/RichText.h"

// Shows a text in the notices' markup (Markup.h), hanging from its top left corner. Lines break between any two
// characters. `div` knows fontname, fontsize, fontcolor, shadow, outline and glow; `img` src, scale, rotate and
// visible.
class RichLabel final : public RichText {
public:
    struct Params {
        TextStyle style{.font = "Arial", .size = 30};  // where a tag says nothing else
        float maxWidth = 0;                            // 0: no limit
        float lineSpace = 0;
    };

    explicit RichLabel(Params);

    void setString(std::string_view markup);

private:
    TextStyle style_;
};
