#pragma once

class CLayerBase;
class Mortal;

CLayerBase& openGodTrial(Mortal& opener);  // of the god whose turn it is
