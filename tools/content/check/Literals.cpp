#include "tools/content/check/Literals.h"

namespace {

constexpr std::string_view blanks = " \t\r\n";

// The place of the last sign of the comment, text or character that starts at `at`; `at` itself for anything else.
size_t endOfAside(std::string_view source, size_t at) {
    const auto through = [&](std::string_view close) {
        return std::min(source.find(close, at + 2), source.size() - close.size()) + close.size() - 1;
    };
    const char sign = source[at];
    if (sign == '/' && source.substr(at, 2) == "//") return through("\n");
    if (sign == '/' && source.substr(at, 2) == "/*") return through("*/");
    if (sign == 'R' && source.substr(at, 3) == "R\"(") return through(")\"");
    const bool groupsDigits = sign == '\'' && at > 0 && std::isxdigit(uint8_t(source[at - 1]));
    if ((sign != '"' && sign != '\'') || groupsDigits) return at;
    for (++at; at < source.size() && source[at] != sign; ++at) at += source[at] == '\\';
    return std::min(at, source.size() - 1);
}

}  // namespace

std::vector<Literal> literalsIn(std::string_view source) {
    std::vector<Literal> literals;
    size_t line = 1;
    for (size_t at = 0; at < source.size(); ++at) {
        const size_t end = endOfAside(source, at);
        if (source[at] == '"') {
            const std::string_view before = source.substr(0, at);
            const size_t next = source.find_first_not_of(blanks, end + 1);
            literals.push_back({source.substr(at + 1, end - at - 1), line,
                                before.substr(0, before.find_last_not_of(blanks) + 1),
                                next == source.npos ? '\0' : source[next]});
        }
        for (size_t i = at; i <= end; ++i) line += source[i] == '\n';
        at = end;
    }
    return literals;
}
