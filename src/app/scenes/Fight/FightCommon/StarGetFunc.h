#pragma once

// The grade of a won battle, 1 to 3 stars, from the army as it stands now.
namespace StarGetFunc {

int getStar();       // by the rule of the fight type; always 3 in the tutorial
int getStarFunc1();  // one less for each of the first two deaths
int getStarFunc4();  // one more when all have half their hit points, and one for less than 50 seconds

}  // namespace StarGetFunc
