#pragma once

#include "AppSettings.h"
#include "engine/base/Json.h"

// Takes the members of an object. Fails at an unknown name or an unfit value, without repeating the value.
Status takeSettings(AppSettings&, const Json& values);
