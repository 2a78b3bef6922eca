#pragma once

#include <memory>

// Shut while anybody holds a token. Tokens can be copied into closures; the last copy to go releases its hold.
class Lock {
public:
    using Token = std::shared_ptr<const void>;

    [[nodiscard]] Token hold() {
        Token token = tokens_.lock();
        if (!token) tokens_ = token = std::make_shared<char>();
        return token;
    }
    bool held() const { return !tokens_.expired(); }

private:
    std::weak_ptr<const void> tokens_;
};
