/*
 * Checks the download of tables that the server has renewed, between the enter button and the main
 * scene. Renewed tables, prepared download failures and a cleared content address make the
 * trouble, and the confirm button of the error box leads on.
 */
#include <gmock/gmock.h>

#include "app/Data/Dict/DICT.h"
#include "app/Language/Language.h"
#include "app/scenes/Login/LoginStage.h"

using Language::getLanText;

TEST(UpdateConfig, ABrokenTableIsFetchedAgainAndWhatHasComeIsNotFetchedAtTheNextLogin) {
    LoginStage stage;
    stage.renewTable("mainconfig");
    stage.renewTable("wallconfig");
    stage.server().failDownloads(Fault::late(0));
    stage.server().failDownloads(Fault::answer(R"({"cut": )"));
    stage.server().failDownloads(Fault::httpStatus(404));
    stage.launch().click("enterBtn");
    for (int failure = 0; failure < 2; ++failure) {
        // Both failures report the same 1 and 2: the table that has come counts on, and the other
        // is asked for again.
        EXPECT_EQ(stage.text("netText"), getLanText("exceptMsg1"));
        EXPECT_EQ(stage.text("tablesText"), getLanText("logonSenceTables", 1, 2));
        stage.click("netConfirm");
    }
    ASSERT_TRUE(stage.inMainScene());

    // This failure would meet any further download, so reaching the main scene shows that none was
    // made.
    stage.server().failDownloads(Fault::httpStatus(404));
    ASSERT_TRUE(stage.launch().click("enterBtn").inMainScene());
    EXPECT_TRUE(the<DICT>().serverMainCfg["renewed"].exists() && the<DICT>().wallConfig["renewed"].exists());
}

TEST(UpdateConfig, AMissingContentAddressMattersOnlyForADownloadAndThenLeadsToANewLogin) {
    LoginStage stage;
    stage.launch();
    // No table was renewed, so nothing has to be fetched and the missing address goes unnoticed.
    the<Session>().CDNUrl.clear();
    EXPECT_TRUE(stage.click("enterBtn").inMainScene());

    stage.renewTable("mainconfig");
    stage.launch();
    the<Session>().CDNUrl.clear();
    EXPECT_EQ(stage.click("enterBtn").text("netText"), getLanText("UpdateConfigNoAddress"));
    EXPECT_TRUE(stage.click("netConfirm").click("enterBtn").inMainScene());
}
