#include <cstdio>

#include "app/MyApp.h"
#include "engine/Engine.h"
#include "engine/device/Window.h"
#include "engine/scene/Director.h"
#include "program/CommandLine.h"
#include "server/GameServer.h"

namespace {

// Counted in posted tasks, since a restart ends every timer.
void quitAfter(int frames) {
    the<Director>().post([frames] { frames > 1 ? quitAfter(frames - 1) : the<Window>().quit(); });
}

int play(const CommandLine& line) {
    Engine engine({.writable = line.data,
                   .title = GAME_TITLE,
                   .icon = "IMGUI/Card/Head/13_card.png",
                   .window = line.window,
                   .headless = line.headless});
    Services game;
    AppSettings settings = line.settings;
    if (settings.infoUrl.empty()) {
        const GameServer::Options local{.saves = line.data / "accounts",
                                        .signKey = settings.signKey,
                                        .platformKey = settings.QX_KEY,
                                        .passwordKey = settings.QX_PASSWORD_KEY,
                                        .myCardKey = settings.myCardKey};
        settings.infoUrl = game.add<GameServer>(local).address();
    }
    game.add<MyApp>(settings).run();
    const auto afterSteps = [&](bool done) { done ? quitAfter(line.frames.value_or(1)) : the<Window>().quit(1); };
    if (!line.steps.empty())
        game.add<Autopilot>(line.steps, afterSteps);
    else if (line.frames)
        quitAfter(*line.frames);
    const int exitCode = *engine.run();
    if (!line.shot.empty()) {
        const Image shot = *engine.shot();
        *writeFile(absolute(line.shot), line.shot.extension() == ".jpg" ? shot.toJpeg() : shot.toPng());
    }
    return exitCode;
}

}  // namespace

int main(int argc, char** argv) {
    const auto line = CommandLine::parse(std::vector<std::string>(argv + 1, argv + argc));
    if (!line) {
        std::fprintf(stderr, "%s (--help lists the options)\n", line.error().c_str());
        return 2;
    }
    if (line->help) {
        std::fputs(CommandLine::usage, stdout);
        return 0;
    }
    try {
        return play(*line);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
