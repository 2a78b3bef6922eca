/*
 * Signs a card payment with the MD5 of mode, time, order id and key, joined in this order without
 * separators; whoever checks the sign must join them alike.
 */
#include "rules/Payments.h"

#include "engine/base/Digest.h"

std::string Payments::myCardSign(std::string_view mode, std::string_view time, std::string_view orderId,
                                 std::string_view key) {
    return md5Hex(std::string(mode).append(time).append(orderId).append(key));
}
