#pragma once

#include <vector>

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Color.h"

class ColorLabel;

// Adds awards to a line of text, each as a small picture with its count.
void addAwards(ColorLabel& line, const std::vector<StuffInfo>&, Color = {}, float size = 24);
