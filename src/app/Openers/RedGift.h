#pragma once

class Node;

// The banner that offers the next red gift to whoever is quick: in the content of every scene, and afresh at each
// entry.
void refreshRedGiftBanner(Node& content);
