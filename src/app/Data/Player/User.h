#pragma once

#include "app/Data/Player/UserData.h"

// The player's own record, for a file that reads it often.
inline UserModule& user() {
    return the<UserData>().getUserInfo();
}
