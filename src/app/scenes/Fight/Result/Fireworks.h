#pragma once

class Node;

// One to five rockets, a moment apart, in the upper half of a win screen.
void showYanhua(Node& sky);
