/*
 * Works the file menu through its buttons, wheel and alerts, and compares what it shows with what
 * is then in the folder. Each test begins with three files and reaches the menu through the
 * settings menu. In the texts of `rows()`, round brackets mark a disabled button.
 */
#include "analyser/menus/files/DataLogPickerViewMenu.h"

#include "analyser/state/UserFiles.h"
#include "tests/support/MenuTest.h"

using testing::ElementsAre;

namespace {

class DataLogPickerViewMenuTest : public MenuTest {
protected:
    void SetUp() override {
        MenuTest::SetUp();
        // Each file holds its own name, so that a file that was moved or overwritten can be told
        // by its content.
        for (const char* name : {"site.pdf", "log.csv", "Scan.db"})
            writeFile(name, name);
    }
    void open() {
        MenuTest::open(MenuController::SETTINGS_MENU);
        press("MANAGE FILES");
    }
    void rename(const std::string& name) {
        press("RENAME");
        enter(name);
    }
};

} // namespace

TEST_F(DataLogPickerViewMenuTest, ListsAllFilesButNoFolderByName) {
    writeFile(".hidden", "");
    writeFile("z234567890abcdefghijklmnopqrstuvwxyz0.csv", "");
    open();
    EXPECT_EQ(rows()[0], "DELETE | (EMAIL) | RENAME");
    // Upper and lower case sort alike, so "Scan.db" stands between "log.csv" and "site.pdf". The
    // name of 41 characters keeps its first 10 and last 26 around three dots, and the TEMP folder
    // is not listed.
    EXPECT_THAT(wheel(), ElementsAre(".hidden", "log.csv", "Scan.db", "site.pdf",
                                     "z234567890...fghijklmnopqrstuvwxyz0.csv"));
}

TEST_F(DataLogPickerViewMenuTest, DeletesTheFileInTheMiddleOnceAndOnlyAfterOk) {
    open();
    turnTo({"Scan.db"});
    press("DELETE");
    press("Cancel");
    EXPECT_THAT(picked(), ElementsAre("Scan.db"));

    press("DELETE");
    press("OK");
    // Reports the alert's dismissal again without a new press of DELETE. The files on both sides
    // of the deleted one must survive it.
    dynamic_cast<DataLogPickerViewMenu&>(*top()).alertViewLayerDidDismiss(nullptr, 0);
    EXPECT_THAT(wheel(), ElementsAre("log.csv", "site.pdf"));
    EXPECT_EQ(listUserFiles(), wheel());
}

TEST_F(DataLogPickerViewMenuTest, AWheelThatStillTurnsStopsAtTheFileThatDeleteWasPressedOn) {
    open();
    // Sends the wheel from its first row towards the third with an animation, so that DELETE is
    // pressed while "log.csv" is still the file picked.
    dynamic_cast<PickerViewMenu&>(*top()).centerSelection(0, 2, true);
    press("DELETE");
    EXPECT_THAT(picked(), ElementsAre("log.csv"));
    press("OK");
    EXPECT_THAT(listUserFiles(), ElementsAre("Scan.db", "site.pdf"));
}

TEST_F(DataLogPickerViewMenuTest, RenamesAfterYes) {
    open();
    turnTo({"site.pdf"});
    rename("hall 2.pdf");
    EXPECT_THAT(alert(), testing::HasSubstr("Rename “site.pdf” to “hall 2.pdf”?"));
    press("No");
    EXPECT_THAT(picked(), ElementsAre("site.pdf"));

    // Renaming a file to its present name must succeed and leave it in place, although a file of
    // that name exists.
    for (int time = 0; time < 2; ++time) { // the second time to the name that it has
        rename("hall 2.pdf");
        press("Yes");
        acknowledge("File renamed");
    }
    EXPECT_THAT(wheel(), ElementsAre("hall 2.pdf", "log.csv", "Scan.db"));
    EXPECT_EQ(readFile("hall 2.pdf"), "site.pdf");
}

TEST_F(DataLogPickerViewMenuTest, ANewNameNeitherLeavesTheFolderNorReplacesAnything) {
    open();
    press("RENAME");
    for (const char* name : {"../log.csv", "a\\b.csv"})
        enterInVain(name, "Invalid name");
    // A taken name passes the check of its spelling and fails only after Yes. The input then stays
    // open with the name in it, so the next one can be entered at once.
    for (const char* taken : {"Scan.db", "site.pdf"}) {
        enter(taken);
        press("Yes");
        acknowledge("File not renamed");
        EXPECT_EQ(input().getString(), taken);
    }
    enter("a/b");
    press("Cancel");
    EXPECT_EQ(rows()[0], "DELETE | (EMAIL) | RENAME");
    press("RENAME");
    // An empty name, unlike an invalid one, closes the input and brings the buttons back.
    enter("");
    acknowledge("No name entered");
    EXPECT_EQ(rows()[0], "DELETE | (EMAIL) | RENAME");
    for (const char* name : {"site.pdf", "log.csv", "Scan.db"})
        EXPECT_EQ(readFile(name), name);
}

TEST_F(DataLogPickerViewMenuTest, AnEmptyFolderHasNothingToActOn) {
    for (const std::string& name : listUserFiles())
        std::filesystem::remove(pathOf(name));
    open();
    // With nothing to pick, RENAME opens no input, so DELETE can be pressed next. OK then has no
    // file to delete and must not touch the database in the folder below.
    press("RENAME");
    press("DELETE");
    press("OK");
    EXPECT_THAT(wheel(), ElementsAre());
    EXPECT_TRUE(std::filesystem::exists(pathOf("TEMP/history.db")));
}
