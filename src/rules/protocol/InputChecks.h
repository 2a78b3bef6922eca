#pragma once

#include <string>
#include <string_view>

// What the player types on the account screens. Lengths are in bytes, and nothing is trimmed.
namespace ComFunc {

bool isRightEmail(std::string_view);
bool isRightPassWord(std::string_view);  // 6 to 15 printable ASCII characters without a space

// Mobile numbers, without their calling code.
bool twIsRightNum(std::string_view);
bool hkIsRightNum(std::string_view);
bool mcIsRightNum(std::string_view);
bool cnIsRightNum(std::string_view);  // any text

// All but letters, digits, "." and "-" as "%XX", and a space as "+".
std::string encodeURI(std::string_view);

}  // namespace ComFunc
