#pragma once

void refreshDungeonRooms();  // of the campaign map, when that is the running scene
