#pragma once

class Node;

// The table on which hero tokens are composed, as the event of a notice. It closes with that event.
void openServerCrafting(Node& city);
