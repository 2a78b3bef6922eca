/*
 * Turns the program's arguments into a `CommandLine`, or into a failure whose text names the
 * option or setting at fault. `parse` walks the arguments once and has `takeOption` collect them
 * in an `Asked`. Settings wait there until the walk is over, because `--data` and `--settings`,
 * which decide what file is read, may stand anywhere. Then `takeSettingsFile` applies the file and
 * the `--set` pairs go on top of it. A failure at whatever step gives up the whole result, so the
 * half-filled `Asked` is never handed out.
 */
#include "program/CommandLine.h"

#include <charconv>
#include <cstdlib>

#include "program/SettingsReader.h"

// The figures here are written by hand and have to follow the code: 60 frames is
// `framesBeforeShot`, 30 seconds the default patience of `Autopilot`, and 1 to 4 the range that
// `takeLevel` accepts. The setting names are those that `takeOne` compares with.
const char* const CommandLine::usage = R"(Options:
  --window WxH       the window's size in pixels (1334x750)
  --headless         no window and no sound
  --frames N         quit after N frames
  --tap NODE         wait for the node of that name and tap it; may be given many times
  --wait N           let N seconds pass between two of these
  --await NODE       wait for it to show. After the last of these the game quits, or counts its --frames;
                     it fails when a node doesn't come within 30 seconds
  --shot FILE        save the last frame as a PNG or .jpg picture (after 60 frames, unless --frames says otherwise)
  --data DIR         the folder for saves, caches and updates (three-kingdoms in your data folder)
  --settings FILE    a JSON object of settings (client.json in the data folder, when it is there)
  --set NAME=VALUE   one setting; holds over the file
  --help

Settings:
  infoUrl            the info server; without one the game brings its own
  testInfoUrl        on this info server, errors show their trace on the screen
  BTrace             true: they do so on any server
  defaultEdition     the edition id, unless the device names one
  featureLevel       1 to 4: the higher levels show the features of later editions (1)
  signKey            the 27 characters that sign requests
  MD5KEY             the 16 characters that encipher the configuration tables
  QX_URL             the account platform; without one, the info server
  QX_KEY             the 19 characters that sign its requests
  QX_PASSWORD_KEY    the 8 characters that encode its passwords
  QX_CHARE_URL       the payment platform; without one, the info server
  myCardKey          the 24 characters that sign its card payments
  storeProductPrefix what the app store's product ids begin with
  restEditions       the editions that fetch the later campaign's art, as ["a", "b"]
  restContentUrl     the host of that package; without one, the info server
  restUpdateUrl      the host of its version file; likewise
  restPackageSize    its size in MB, as the player is told (10)
  requestTimeout     seconds (15)
  downloadTimeout    seconds (30)
)";

namespace {

// Holds for width and height alike: 8192 still passes, 8193 is refused.
constexpr int largestWindowSide = 8192;
// Counts only when `--shot` comes without `--frames`.
constexpr int framesBeforeShot = 60;

// What the arguments say before the settings are put together.
struct Asked {
    // Becomes the answer of `parse`; its steps keep the order of the arguments.
    CommandLine line;
    // Empty means that none was named. Then client.json in the data folder is tried, and it may be
    // absent.
    Path settingsFile;
    // The `--set` pairs, with values still as text. It starts as an empty object because
    // `takeSettings` refuses anything else, even when no pair was given.
    Json settings = Json::object();
};

// Accepts whole numbers from 1 up to the largest int, and the entire text must be digits. "12a"
// stops at the "a" before the end and fails; so do "", "0", "-3", "+5" and a number too large for
// an int.
std::optional<int> countOf(std::string_view text) {
    int count = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), count);
    if (error != std::errc() || end != text.data() + text.size() || count < 1) return std::nullopt;
    return count;
}

// Splits at the first "x", so "1024x768" gives 1024 and 768. In "10x20x30" the second half is
// "20x30", which `countOf` refuses.
std::optional<Size> sizeOf(std::string_view text) {
    const size_t by = text.find('x');
    if (by == text.npos) return std::nullopt;
    const auto width = countOf(text.substr(0, by)), height = countOf(text.substr(by + 1));
    if (!width || !height || std::max(*width, *height) > largestWindowSide) return std::nullopt;
    return Size{*width, *height};
}

// A variable that is set but empty counts as unset, else the path would come out relative to the
// working folder. The program's own folder is the last resort.
Path userDataFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return Path(data) / "three-kingdoms";
    if (const char* home = std::getenv("HOME"); home && *home) return Path(home) / ".local/share/three-kingdoms";
    return programFolder() / "data";
}

// Stores one option that takes a value. An absent value arrives here as an empty text, and an
// unknown option is reported as such whether or not a value follows.
Status takeOption(Asked& asked, const std::string& option, const std::string& value) {
    if (option == "--window") {
        const auto size = sizeOf(value);
        if (!size) return Failure{"--window needs a size such as 1024x768"};
        asked.line.window = *size;
    } else if (option == "--frames") {
        asked.line.frames = countOf(value);
        if (!asked.line.frames) return Failure{"--frames needs a number above 0"};
    } else if (option == "--set") {
        // The first "=" ends the name, so a value may hold more of them: "NAME=a=b" sets NAME to
        // "a=b". "NAME=" sets an empty text and gets past the check for an empty value below,
        // since the argument as a whole isn't empty.
        const size_t equals = value.find('=');
        if (equals == value.npos) return Failure{"--set needs NAME=VALUE"};
        asked.settings = asked.settings.with(value.substr(0, equals), value.substr(equals + 1));
    } else if (option == "--tap" || option == "--await") {
        using Kind = Autopilot::Step::Kind;
        // Taps, awaits and waits go into one list, which keeps their order among each other.
        asked.line.steps.push_back({option == "--tap" ? Kind::tap : Kind::await, value});
    } else if (option == "--wait") {
        const auto seconds = countOf(value);
        if (!seconds) return Failure{"--wait needs a number of seconds above 0"};
        asked.line.steps.push_back({.kind = Autopilot::Step::Kind::wait, .seconds = *seconds});
    } else if (option == "--shot") {
        asked.line.shot = value;
    } else if (option == "--data") {
        asked.line.data = value;
    } else if (option == "--settings") {
        asked.settingsFile = value;
    } else {
        // Cut at "=", so that "--set=NAME=VALUE" is answered with "--set" alone and the value
        // isn't repeated.
        return Failure{"there is no option " + option.substr(0, option.find('='))};
    }
    // Comes after the value was stored, which does no harm: `parse` drops everything on a failure.
    // Options that need a number or a pair have already failed with a message of their own.
    if (value.empty()) return Failure{option + " needs a value"};
    return Done{};
}

// Applies the settings file to `line.settings`, which must happen before the `--set` pairs are
// applied.
Status takeSettingsFile(Asked& asked) {
    const Path file = asked.settingsFile.empty() ? asked.line.data / "client.json" : asked.settingsFile;
    // Only the default file may be missing. A file that was named goes on to be read, so a
    // mistyped path isn't passed over in silence. The error code keeps `exists` from throwing.
    if (std::error_code ignored; asked.settingsFile.empty() && !exists(file, ignored)) return Done{};
    const Result<Json> values = readJsonFile(file);
    if (!values) return Failure{values.error()};
    if (const Status taken = takeSettings(asked.line.settings, *values); !taken)
        return Failure{file.string() + ": " + taken.error()};
    return Done{};
}

}  // namespace

// `--help` ends the walk at once, with what came before it dropped and what follows unread, but a
// faulty option before it fails first. An option that needs a value takes the next argument
// whatever it looks like: in "--tap --help", "--help" is the node's name.
Result<CommandLine> CommandLine::parse(std::span<const std::string> arguments) {
    Asked asked{.line = {.data = userDataFolder()}};
    CommandLine& line = asked.line;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& option = arguments[i];
        if (option == "--help") return CommandLine{.help = true};
        if (option == "--headless")
            line.headless = true;
        else if (const Status taken = takeOption(asked, option, ++i < arguments.size() ? arguments[i] : ""); !taken)
            return Failure{taken.error()};
    }
    // A picture needs a last frame, so a shot without a count gets one. A given `--frames` stands.
    if (!line.shot.empty() && !line.frames) line.frames = framesBeforeShot;
    // File first, pairs second: the later call overwrites, and that is what makes `--set` hold
    // over the file.
    if (const Status taken = takeSettingsFile(asked); !taken) return Failure{taken.error()};
    if (const Status taken = takeSettings(line.settings, asked.settings); !taken) return Failure{taken.error()};
    return line;
}
