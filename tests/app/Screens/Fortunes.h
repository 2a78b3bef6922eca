#pragma once

#include <string_view>
#include <vector>

struct Call;

// What a long life brings now and then, and a random player would hardly live to see. It befalls a full account between
// two requests.
struct Fortune {
    std::string_view door;  // of the city: what it offers lies behind
    void (*befall)(Call&);
};

const std::vector<Fortune>& fortunes();
