/*
 * Checks settings given as JSON and writes them into an `AppSettings`. `takeSettings` goes through
 * the members of the object, `takeOne` finds the field for a name, and the small takers above it
 * check one kind of value each and assign only once it has passed. Their messages are the second
 * half of a sentence: `takeSettings` puts the name in front, as in "requestTimeout must be seconds
 * above 0, up to 3600". Values may come from a file with their JSON types or from the command line
 * as text.
 */
#include "program/SettingsReader.h"

namespace {

// `sizeof` counts the closing zero of a character array, hence the minus 1. This works for an
// array or a literal; of a pointer it would give the pointer's size. The default thus sets the
// length that a replacement must have.
constexpr size_t signKeyLength = sizeof DEFAULT_SIGN_KEY - 1;
constexpr size_t tableKeyLength = sizeof DEFAULT_MD5KEY - 1;
constexpr int highestFeatureLevel = 4;

// Empty is allowed and clears the address. Otherwise the scheme is required and a missing "/" is
// added at the end, so that a path can be appended directly.
Status takeAddress(std::string& setting, std::string text) {
    if (!text.empty() && !text.starts_with("http://") && !text.starts_with("https://"))
        return Failure{"must start with http:// or https://"};
    if (!text.empty() && !text.ends_with('/')) text += '/';
    setting = std::move(text);
    return Done{};
}

// The length is counted in bytes and must match exactly. The message gives the length but not the
// key.
Status takeKey(std::string& setting, std::string text, size_t length) {
    if (text.size() != length) return Failure{"must have " + std::to_string(length) + " characters"};
    setting = std::move(text);
    return Done{};
}

// Written as a negated range so that NaN, which fails every comparison, is refused too.
Status takeSeconds(double& setting, double seconds) {
    if (!(seconds > 0 && seconds <= 3600)) return Failure{"must be seconds above 0, up to 3600"};
    setting = seconds;
    return Done{};
}

// The comparison with the real value keeps fractions out: 2.5 equals no whole number, whatever
// `toInt` makes of it.
Status takeLevel(int& setting, const Json& value) {
    const int64_t level = value.toInt();
    if (level < 1 || level > highestFeatureLevel || value.toReal() != double(level))
        return Failure{"must be 1 to " + std::to_string(highestFeatureLevel)};
    setting = int(level);
    return Done{};
}

// From a file the list is an array already; from `--set` it is text such as ["a", "b"] and has to
// be parsed first. The new list replaces the old one, which is cleared only after the check.
Status takeEditions(std::vector<std::string>& setting, const Json& value) {
    const Json list = value.isText() ? Json::parse(value.toText()) : value;
    if (!list.isArray()) return Failure{"must be a list of edition ids"};
    setting.clear();
    for (const Json& id : list.items()) setting.push_back(id.toText());
    return Done{};
}

// A new setting needs a line here and one in `CommandLine::usage`. Names are compared exactly,
// upper and lower case included.
Status takeOne(AppSettings& settings, std::string_view name, const Json& value) {
    if (name == "infoUrl") return takeAddress(settings.infoUrl, value.toText());
    if (name == "testInfoUrl") return takeAddress(settings.testInfoUrl, value.toText());
    if (name == "signKey") return takeKey(settings.signKey, value.toText(), signKeyLength);
    if (name == "MD5KEY") return takeKey(settings.MD5KEY, value.toText(), tableKeyLength);
    if (name == "QX_URL") return takeAddress(settings.QX_URL, value.toText());
    if (name == "QX_KEY") return takeKey(settings.QX_KEY, value.toText(), sizeof DEFAULT_QX_KEY - 1);
    if (name == "QX_PASSWORD_KEY")
        return takeKey(settings.QX_PASSWORD_KEY, value.toText(), sizeof DEFAULT_QX_PASSWORD_KEY - 1);
    if (name == "QX_CHARE_URL") return takeAddress(settings.QX_CHARE_URL, value.toText());
    if (name == "myCardKey") return takeKey(settings.myCardKey, value.toText(), sizeof Payments::defaultMyCardKey - 1);
    if (name == "requestTimeout") return takeSeconds(settings.requestTimeout, value.toReal());
    if (name == "downloadTimeout") return takeSeconds(settings.downloadTimeout, value.toReal());
    if (name == "featureLevel") return takeLevel(settings.featureLevel, value);
    if (name == "restEditions") return takeEditions(settings.restEditions, value);
    if (name == "restContentUrl") return takeAddress(settings.restContentUrl, value.toText());
    if (name == "restUpdateUrl") return takeAddress(settings.restUpdateUrl, value.toText());
    // From here on, values are converted but not checked, and share the `Done` at the end.
    if (name == "restPackageSize")
        settings.restPackageSize = value.toReal();
    else if (name == "storeProductPrefix")
        settings.storeProductPrefix = value.toText();
    else if (name == "defaultEdition")
        settings.defaultEdition = value.toText();
    else if (name == "BTrace")
        settings.BTrace = value.toBool();
    else
        return Failure{"is no setting"};
    return Done{};
}

}  // namespace

// Stops at the first member that doesn't fit. Those taken before it stay in `settings`, so after a
// failure the caller should drop the object, as `CommandLine::parse` does.
Status takeSettings(AppSettings& settings, const Json& values) {
    if (!values.isObject()) return Failure{"settings must be an object of names and values"};
    for (const auto& [name, value] : values.members())
        if (const Status taken = takeOne(settings, name, value); !taken) return Failure{name + " " + taken.error()};
    return Done{};
}
