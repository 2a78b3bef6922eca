/*
 * Walks source text from aside to aside and collects the double-quoted ones with what stands
 * around them.
 */
#include "tools/content/check/Literals.h"

#include "tools/content/Work.h"

std::vector<Literal> literalsIn(std::string_view source) {
    constexpr std::string_view blanks = " \t\r\n";
    std::vector<Literal> literals;
    size_t line = 1;
    for (size_t at = 0; at < source.size(); ++at) {
        // A raw string is skipped from its R on, so its quote isn't seen here.
        const size_t end = endOfAside(source, at);
        if (source[at] == '"') {
            const std::string_view before = source.substr(0, at);
            const size_t next = source.find_first_not_of(blanks, end + 1);
            literals.push_back({source.substr(at + 1, end - at - 1), line,
                                before.substr(0, before.find_last_not_of(blanks) + 1),
                                next == source.npos ? '\0' : source[next]});
        }
        // Counted after the literal is stored, which therefore has the line of its opening quote.
        for (size_t i = at; i <= end; ++i) line += source[i] == '\n';
        at = end;
    }
    return literals;
}
