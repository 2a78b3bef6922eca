#include "stage/Stage.h"

#include <gtest/gtest.h>

#include <cmath>
#include <thread>

#include "engine/text/DigitLabel.h"
#include "engine/text/RichText.h"
#include "engine/widgets/TextField.h"

namespace {

// In drawing order.
void collect(Node& node, std::string_view path, std::vector<Node*>& found) {
    // For "a/b", a node called a passes just "b" on to its children, and any other node passes on
    // the whole path. So b may lie at any depth inside a, and a itself at any depth in the scene.
    const size_t slash = path.find('/');
    const bool named = node.name == path.substr(0, slash);
    if (named && slash == path.npos) found.push_back(&node);
    const std::string_view rest = named && slash != path.npos ? path.substr(slash + 1) : path;
    for (const auto& child : node.drawOrder()) collect(*child, rest, found);
}

void addStandIns(Services& services) {
    services.add<Clock, HandClock>();
    services.add<Audio, RecordingAudio>();
    services.add<HostBridge, RecordingHost>();
}

const std::string* textIn(const Node& node) {
    if (auto* label = dynamic_cast<const Label*>(&node)) return &label->text();
    if (auto* digits = dynamic_cast<const DigitLabel*>(&node)) return &digits->text();
    if (auto* rich = dynamic_cast<const RichText*>(&node)) return &rich->text();
    if (auto* field = dynamic_cast<const TextField*>(&node)) return &field->text();
    for (const auto& child : node.drawOrder())
        if (const std::string* text = child->visible ? textIn(*child) : nullptr) return text;
    return nullptr;
}

}  // namespace

Stage::Stage(const Options& options) {
    // Comes before the engine, so that its first lines are caught too. The lock lets other threads
    // log while a test reads.
    outerLog_ = redirectLog([this](LogLevel, std::string_view line) {
        const std::scoped_lock lock(logMutex_);
        log_.append(line).append("\n");
    });
    engine_.emplace(Engine::Options{
        .writable = options.writable.empty() ? folder_ / "writable" : options.writable,
        .window = options.window,
        .headless = true,
        .seed = options.seed,
        .standIns = addStandIns,
    });
    the<Files>().addSearchPath(folder_ / "res");
    the<Director>().onError = [this](const std::string& error) { errors_.push_back(error); };
    the<Director>().push<Scene>();
    // Within the constructor this reaches the stage's own `passTime`, not a derived class's.
    frame(0);
}

Stage::~Stage() {
    // The engine ends first, while the log and the error list that it writes to still exist;
    // errors added meanwhile are reported below too.
    engine_.reset();
    redirectLog(outerLog_);
    for (const std::string& error : errors_) ADD_FAILURE() << "a callback threw: " << error;
    if (!testing::Test::HasFailure()) return;
    std::istringstream lines(log_);
    for (std::string line; std::getline(lines, line);)
        if (!line.ends_with("status 200, code 0")) std::cerr << "log: " << line << '\n';
}

void Stage::addFile(std::string_view name, std::string_view bytes) {
    folder_.write("res/" + std::string(name), bytes);
}

Stage& Stage::frame(double dt) {
    passTime(dt);
    engine_->step(dt);
    return *this;
}

Stage& Stage::frames(int count) {
    while (count-- > 0) frame();
    return *this;
}

Stage& Stage::wait(double seconds) {
    // Rounds up to whole frames; the small allowance keeps 0.5 s, should it come out a hair above
    // 30 frames, from becoming 31.
    return frames(int(std::ceil(seconds / frameTime - 1e-6)));
}

// Whatever enters, a scene, a dialog or a button, takes touches half a second later at the latest.
Stage& Stage::settle() {
    // 33 frames are 0.55 s, a little more than that half second; 3600 are a minute of played time.
    constexpr int framesOfRest = 33, framesOfPatience = 60 * 60;
    for (int played = 0, rested = 0; rested < framesOfRest; ++played) {
        if (played == framesOfPatience) throw std::runtime_error("the stage doesn't come to rest");
        const Weak<Scene> before = scene();
        const bool wasBusy = busy();
        frame();
        // Counts quiet frames in a row: a busy one or a change of scene starts again from 0.
        rested = wasBusy || before.get() != &scene() ? 0 : rested + 1;
    }
    return *this;
}

Stage& Stage::waitUntil(const std::function<bool()>& done, double realSeconds) {
    const Clock real;
    const double deadline = real.steady() + realSeconds;
    while (!done()) {
        if (real.steady() > deadline) throw std::runtime_error("waited in vain");
        frame();
        std::this_thread::sleep_for(std::chrono::microseconds(500));
    }
    return *this;
}

Node* Stage::find(std::string_view path) {
    std::vector<Node*> found;
    collect(scene(), path, found);
    // Searched from the back, as what is drawn last lies in front. If none is shown, the
    // front-most hidden one is given.
    const auto shown = std::find_if(found.rbegin(), found.rend(), [](Node* node) { return node->shown(); });
    if (shown != found.rend()) return *shown;
    return found.empty() ? nullptr : found.back();
}

bool Stage::shows(std::string_view path) {
    const Node* node = find(path);
    return node && node->shown();
}

std::string Stage::text(std::string_view path) {
    if (const std::string* text = textIn(get(path))) return *text;
    throw std::runtime_error("the node \"" + std::string(path) + "\" shows no text");
}

Stage& Stage::press(Point point) {
    the<Input>().fingerDown(point);
    return frame();
}

Stage& Stage::moveTo(Point point) {
    the<Input>().fingerMoved(point);
    return frame();
}

Stage& Stage::release() {
    the<Input>().fingerUp(the<Input>().lastTouch());
    return frame();
}

Stage& Stage::tap(const Node& node) {
    lastTapped = node;
    return tap(middleOf(node));
}

Stage& Stage::drag(Point from, Point to, double seconds) {
    // 0.2 s make 12 moves, and 14 frames with press and release. At least one move is made, and
    // the last lands on `to`.
    const int steps = std::max(1, int(std::lround(seconds / frameTime)));
    press(from);
    for (int step = 1; step <= steps; ++step) moveTo(from + (to - from) * (double(step) / steps));
    return release();
}

Stage& Stage::type(std::string_view text) {
    the<Input>().typed(text);
    return frame();
}

Stage& Stage::key(Key key) {
    the<Input>().keyPressed(key);
    return frame();
}

Point Stage::middleOf(const Node& node) {
    // A node without a size is aimed at through all it holds. If that middle misses a node that
    // takes touches, its origin is tried, and taken only if it hits.
    const Point middle = (node.box().empty() ? node.wholeBox() : node.box()).center();
    const Point point = node.parent() ? node.parent()->toWorld(middle) : middle;
    const bool ledAstray = node.box().empty() && node.touch != TouchMode::off && !node.hits(point);  // by its sparks
    return ledAstray && node.hits(node.toWorld(Point{})) ? node.toWorld(Point{}) : point;
}

Image Stage::shot(std::string_view name) {
    Image image = *engine_->shot();
    const char* folder = std::getenv("SHOTS_DIR");
    if (folder && *folder && !name.empty()) *image.savePng(Path(folder) / (std::string(name) + ".png"));
    return image;
}

std::string Stage::log() const {
    const std::scoped_lock lock(logMutex_);
    return log_;
}
