#pragma once

class CLayerBase;
class Node;

// The table on which hero tokens are composed, as the event of a notice.
CLayerBase* openServerCrafting(Node& city);
