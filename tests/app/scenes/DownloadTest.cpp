/*
 * Tests how extra resource packages are offered, fetched, unpacked and reported. SplitStage counts
 * in wentOn how often the game was allowed to go on, and PackageHost is a local server that plays
 * back prepared answers. A typical test offers packages, which also agrees to the question, then
 * waits for the end and looks at the files, the number of downloads and the dialog's texts. Two
 * further tests check when the question is asked at all.
 */
#include <gmock/gmock.h>

#include "app/Data/Campaign/DungeonData.h"
#include "app/Language/Language.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Download/DownloadManager.h"
#include "app/scenes/Download/PackageChecks.h"
#include "engine/base/Zip.h"

using Language::getLanText;

namespace {

constexpr char marker[] = "res/IMGUI/Card/Head/60_card.png";

struct SplitStage : TestStage {
    // The edition decides which packages are offered, so it has to be in the settings before the
    // stage is built.
    explicit SplitStage(std::string edition = "ios_en")
        : TestStage(account(), {.settings = {.defaultEdition = std::move(edition)}}) {}

    void check(SplitDownload type = SplitDownload::login) {
        checkDownloadSplitRes([this] { ++wentOn; }, type);
        settle();
    }
    void agree() { tap("btnSure"); }
    // Returns on success or when the dialog gives up and shows its retry button. Since wentOn is
    // not reset, a wait after a success returns at once.
    void awaitEnd() {
        waitUntil([&] { return wentOn > 0 || shows("btnRetry"); });
    }

    int wentOn = 0;
};

// Hands out its answers to the downloads in order; the last one is repeated.
struct PackageHost {
    // Takes at least one answer, since the last index is size() - 1. With seven answers the eighth
    // download gets the seventh again. Requests for the version are answered apart and do not
    // count as downloads.
    explicit PackageHost(std::vector<HttpServer::Answer> answers)
        : server({.onRequest = [this, answers](const HttpServer::Request& request) {
              if (request.path() == "/version") return HttpServer::Answer{.body = "2"};
              return answers[std::min(downloads++, answers.size() - 1)];
          }}) {}

    // Each package is given the size 10, so two of them make a total of 20. Closing the dialog
    // counts as going on.
    void offer(SplitStage& stage, std::vector<std::string> names) {
        std::vector<ResourcePackage> packages;
        for (const std::string& name : names)
            packages.push_back({server.address() + name, server.address() + "version", 10});
        stage.open<DownloadManager>(packages).onClose = [&stage](Changed) { ++stage.wentOn; };
        stage.agree();
    }

    // Atomic because the server may answer on a thread of its own. Declared before the server, so
    // that it exists when the first request comes and is destroyed after the server.
    std::atomic<size_t> downloads = 0;
    HttpServer server;
};

HttpServer::Answer packageOf(const std::string& file) {
    return {.body = zipOf({{"res/" + file, "art"}})};
}

}  // namespace

TEST(SplitPackage, IsFetchedFromTheLocalServerOnce) {
    SplitStage stage;
    stage.check(SplitDownload::gacha);
    EXPECT_EQ(stage.text("questionText"),
              getLanText("DownTip11", the<Session>().SplitPackageData["package_b_size"].toReal()));
    // Neither the cancel button nor a tap beside the dialog leads on; the question stays and can
    // still be agreed to.
    stage.tap("btnCancel").tap(Point{6, 300}).settle();
    EXPECT_TRUE(stage.toasted(getLanText("DownTip4")));
    EXPECT_EQ(stage.wentOn, 0);

    stage.agree();
    stage.awaitEnd();
    EXPECT_EQ(readFile(DownloadManager::folder() / marker), the<Files>().read("IMGUI/Card/Head/60_card.png"));
    EXPECT_FALSE(stage.lastSent(Req::KREQMERGETAG).exists());
    stage.logInAgain();
    // No agree() here: after the new login the package is already there, so the count goes from 1
    // to 2 without a question.
    stage.check();
    EXPECT_EQ(stage.wentOn, 2);
}

TEST(SplitPackage, IsNotAskedForWhereItIsNotNeededOrNotOffered) {
    const std::function<void(SplitStage&)> reasons[]{
        [](SplitStage&) { the<MyApp>().MYPlatform = "standalone"; },
        [](SplitStage&) { the<Session>().SplitPackageData = {}; },
        [](SplitStage& stage) { stage.addFile("encodeRes/Img/Fight/armature/Hero/3/30.png", ""); },
    };
    for (const auto& reason : reasons) {
        SplitStage stage;
        reason(stage);
        stage.check();
        EXPECT_EQ(stage.wentOn, 1);
        EXPECT_FALSE(stage.isOpen<DownloadManager>());
    }
}

TEST(DownloadManager, RetriesFourTimesByItselfAndThenAtTheButton) {
    SplitStage stage;
    const HttpServer::Answer lost{.status = 404};
    // The first answer serves a.zip. The five lost ones are the first try for b.zip and its four
    // repeats, which makes six downloads; the seventh answer is kept for the retry button.
    PackageHost host({packageOf("a.txt"), lost, lost, lost, lost, lost, packageOf("b.txt")});
    host.offer(stage, {"a.zip", "b.zip"});
    stage.awaitEnd();
    EXPECT_EQ(host.downloads, 6u);
    EXPECT_EQ(stage.text("status"), getLanText("DownTip6"));
    EXPECT_EQ(stage.text("size"), getLanText("UpdateSceneTip10", 10, 20)) << "the first of two is there";
    stage.wait(1).shot("Download-retry");
    EXPECT_THAT(stage.blemishes(), testing::IsEmpty());

    stage.tap("btnRetry");
    stage.awaitEnd();
    EXPECT_EQ(stage.wentOn, 1);
    EXPECT_TRUE(the<Files>().exists("a.txt") && the<Files>().exists("b.txt"));
}

TEST(DownloadManager, FetchesADamagedPackageAgainAndUnpacksNothingOutsideItsFolder) {
    SplitStage stage;
    std::vector answers(5, HttpServer::Answer{.body = "no zip"});
    // The entry is "res/../../escaped.txt", which would land one level above the download folder.
    // This package must not end the dialog either, so the seventh answer is fetched without a tap.
    answers.push_back(packageOf("../../escaped.txt"));
    answers.push_back(packageOf("a.txt"));
    PackageHost host(answers);
    host.offer(stage, {"a.zip"});
    stage.waitUntil([&] { return stage.text("status") == getLanText("UpdateSceneTip11"); });
    EXPECT_EQ(host.downloads, 5u);
    stage.awaitEnd();
    EXPECT_TRUE(the<Files>().exists("a.txt"));
    EXPECT_FALSE(exists(the<Files>().writable() / "escaped.txt"));
}

TEST(DownloadManager, EndsAPackageThatIsMergedOnlyWhenTheServerHasHeardOfIt) {
    SplitStage stage;
    stage.host().target = TargetSystem::iPhone;
    // The download succeeds but the report of the merge is refused once. The retry then repeats
    // just the report, so the download count stays at 1.
    stage.fail(Req::KREQMERGETAG, Fault::refuse(11));
    PackageHost host({packageOf("a.txt")});
    host.offer(stage, {"updateC.zip"});
    stage.awaitEnd();
    EXPECT_EQ(stage.wentOn, 0);
    stage.wait(1).tap("btnRetry").settle();
    EXPECT_EQ(stage.wentOn, 1);
    EXPECT_EQ(host.downloads, 1u);
    EXPECT_EQ(stage.host().argumentsOf("ZQViewController.skipBackup").size(), 1u);
}

TEST(RestPackage, IsOfferedToATrialEditionFromTheEighthRoomOfTheSecondFloor) {
    SplitStage stage{AppSettings().restEditions.front()};
    std::vector<Json::Member> rooms, won;
    for (const auto& [floor, count] : {std::pair{1, 1}, {2, 8}})
        for (int number = 1; number <= count; ++number)
            rooms.push_back(
                {RoomId{floor, number}.text(), {{"dungeon_type", 1}, {"room_id", RoomId{floor, number}.text()}}});
    stage.setTable("roomsconfig", Json::object(rooms).dump());
    // Wins rooms in order until that many are won, and returns the room that comes next. The list
    // starts with 1_1, so seven wins lead to 2_7 and eight to 2_8. Wins are kept between calls, so
    // it can go forward but not back.
    const auto reach = [&](size_t room) {
        for (size_t before = won.size(); before < room; ++before) won.push_back({rooms[before].key, {{"star", 3}}});
        the<DungeonData>().reorgCfg();
        the<DungeonData>().setUsrDungeonInfo({{"dungeon_info", Json::object(won)}});
        return the<DungeonData>().getNowRoom();
    };
    EXPECT_FALSE(HFunc::getBNeedUpdateRestRes()) << "the shipped art is whole";

    // The same game with its layouts, but without its art.
    const TempFolder shipped;
    create_directory_symlink(programFolder() / "res/CSB", shipped / "CSB");
    create_directories(shipped / "IMGUI");
    create_directory_symlink(programFolder() / "res/IMGUI/Common", shipped / "IMGUI/Common");
    create_directory_symlink(programFolder() / "res/IMGUI/BG", shipped / "IMGUI/BG");
    // A fresh Files drops the search paths to the whole art. Then come the thinned folder and the
    // download folder, where the fetched art will be found.
    the<Files>() = Files(the<Files>().writable());
    the<Files>().addSearchPath(shipped.path());
    the<Files>().addSearchPath(DownloadManager::folder() / "res");

    ASSERT_EQ(reach(7), "2_7");
    EXPECT_FALSE(HFunc::checkDownloadRestRes());
    ASSERT_EQ(reach(8), "2_8");
    EXPECT_TRUE(HFunc::checkDownloadRestRes({stage.scene(), [&] { ++stage.wentOn; }}));
    stage.settle().tap("midBtnNode").settle();
    stage.agree();
    stage.awaitEnd();
    EXPECT_EQ(stage.wentOn, 1);
    // The player still stands in 2_8, so it is the fetched art that ends the offer.
    EXPECT_FALSE(HFunc::checkDownloadRestRes());
}

SCREENS(Download) {
    const auto ask = [](TestStage& stage) {
        const ResourcePackage package{.packageSize = 84.5};
        // The package has no addresses, as nobody agrees to the download here. The dialog removes
        // itself after 3 seconds, which fits the row's way out.
        auto& dialog = open<DownloadManager>(stage.scene(), std::vector{package});
        dialog.after(3, [&dialog] { dialog.deleteMe(); });
    };
    return {{"Download", ask, ScreenRow::byItself}};
}
