#pragma once

#include "app/Common/Screens/Ui.h"

// Makes "btnNode" of a row its share button, which rests for two seconds after each tap.
void showShareButton(const Ui& cell, Callback<> share);
