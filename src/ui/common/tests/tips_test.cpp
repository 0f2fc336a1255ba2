/*
 * Opens tips, questions, news and item windows as features do, then taps through them and checks
 * what is shown and which callbacks ran. The first fixture needs only a user interface, while the
 * second signs a player in and opens the town, since selling, sweeping and going to places need
 * data and a server. Windows open and close over time, so nearly every step lets the client run
 * for a moment before it looks. Much of it is about order: which question waits, which replaces
 * another and what happens when a callback opens the next window.
 */
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/sweepneed.h"
#include "data/dungeons/sweepvo.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "ui/common/awards/tipup.h"
#include "ui/common/getway/getwaystage.h"
#include "ui/common/getway/getwayto.h"
#include "ui/common/getway/tipgoto.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/tipitembag.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/townontop.h"
#include "ui/framework/views/uicontroller.h"

namespace {

class Tips : public PortsTest {
protected:
    // Half a second lets the windows that the press opens or closes settle before the caller
    // checks them.
    void Click(std::string_view id)
    {
        ui->Click(id);
        client.Pass(0.5);
    }

    void ClickBeside()
    {
        // This point lies outside the windows under test. Time passes between down and up, so the
        // tap spans more than one frame.
        ui->Down(0, { 30, 300 });
        client.Pass(0.1);
        ui->Up(0, { 30, 300 });
        client.Pass(0.5);
    }

    Ref<Ui> ui = client.ui;
};

}

TEST_F(Tips, EveryLineIsSeenAndNoneStays)
{
    TipPort::ViewSys("one");
    TipPort::ViewSys("two");
    TipPort::ViewSys("two", true);
    client.Pass(0.3);
    // Three calls give two lines, because the repeated "two" adds none.
    EXPECT_EQ(ui->object->FindAll<Label>().size(), 2u);
    client.Pass(3);
    EXPECT_TRUE(ui->object->FindAll<Label>().empty());
    EXPECT_FALSE(UIViewManager::FindPanel("TipSys"));
}

TEST_F(Tips, AnAnswerMayAskTheNextQuestion)
{
    std::string told;
    TipPort::ViewAnswer("Really?", [&] {
        told += "yes ";
        // This is asked while the first question is still being answered, so closing the first
        // must not take the second with it. Its three callbacks stand for yes, no and a tap beside
        // the window, and yes has none here.
        TipPort::ViewAnswer("Are you sure?", {}, [&] { told += "no "; }, [&] { told += "beside "; });
    });
    client.Pass(0.5);
    EXPECT_EQ(ui->TextOf("txtContent"), "Really?");
    Click("btnEnter");
    EXPECT_EQ(ui->TextOf("txtContent"), "Are you sure?");
    ClickBeside();
    EXPECT_EQ(told, "yes beside ");
    client.Pass(0.5);
    EXPECT_FALSE(UIViewManager::FindPanel("TipDialog"));
    EXPECT_FALSE(ui->Find("UIViewNoTouch"));
}

TEST_F(Tips, NoQuestionIsSwappedUnderTheFinger)
{
    std::string told;
    for (int i = 0; i < 2; ++i) // the player presses the button twice
        TipPort::ViewAnswer("Buy it?", [&] {
            told += "bought ";
            // A question asked from an answer comes before those already waiting: "Wear it?" is
            // shown ahead of "Join the guild?", though it is asked later. The repeated "Buy it?"
            // is dropped, so "bought" is told once.
            TipPort::ViewAnswer("Wear it?", [&] { told += "worn "; });
        });
    TipPort::ViewAnswer("Join the guild?", [&] { told += "joined "; });
    client.Pass(0.5);
    for (const char* question : { "Buy it?", "Wear it?", "Join the guild?" }) {
        EXPECT_EQ(ui->TextOf("txtContent"), question);
        Click("btnEnter");
    }
    EXPECT_EQ(told, "bought worn joined ");
    EXPECT_FALSE(UIViewManager::FindPanel("TipDialog"));
}

TEST_F(Tips, HoweverLongTheTextItCanBeAnswered)
{
    std::string text;
    // 500 sentences of 22 characters make 11,000, far more than fits on a screen, yet the button
    // must stay within reach.
    for (int i = 0; i < 500; ++i)
        text += "There is more to say. ";
    TipPort::ViewDialog(text);
    client.Pass(0.5);
    Click("btnCancel");
    EXPECT_FALSE(UIViewManager::FindPanel("TipDialog"));
}

TEST_F(Tips, WhatMustBeAnsweredIsNotPushedAside)
{
    int retries = 0;
    const auto retry = [&] { ++retries; };
    TipPort::ViewRetry("The network is weak.", retry);
    // The same text opens no second window, but its callback is kept beside the first, so one
    // press runs both.
    TipPort::ViewRetry("The network is weak.", retry);
    // This has to wait behind the retry, which a tap beside the window does not close either.
    TipPort::ViewDialogTop("Not enough gold.");
    client.Pass(0.5);
    ClickBeside();
    EXPECT_EQ(ui->TextOf("txtContent"), "The network is weak.");
    Click("btnEnter");
    EXPECT_EQ(retries, 2) << "one answer goes for both who asked";
    EXPECT_EQ(ui->TextOf("txtContent"), "Not enough gold.");
    // Unlike a retry, a plain message gives way to the next one. It is replaced and not stacked,
    // so a single press on the button leaves no window behind.
    TipPort::ViewDialogTop("Not enough spar.");
    client.Pass(0.5);
    EXPECT_EQ(ui->TextOf("txtContent"), "Not enough spar.");
    EXPECT_EQ(ui->Find("btnCancel")->object->Find<Button>()->text, "Close");
    Click("btnCancel");
    EXPECT_FALSE(UIViewManager::FindPanel("TipDialogTop"));
}

TEST_F(Tips, ARetryThatFailsAtOnceAsksAgain)
{
    int retries = 0;
    // A std::function and not auto, because the lambda has to pass itself on. It is captured by
    // reference, so the variable must outlive the question.
    std::function<void()> retry = [&] {
        ++retries;
        // The text equals that of the question being answered, yet it must count as a new question
        // and not be merged into the one that is closing.
        TipPort::ViewRetry("The network is weak.", retry);
    };
    TipPort::ViewRetry("The network is weak.", retry);
    client.Pass(0.5);
    for (int i = 1; i < 3; ++i) {
        Click("btnEnter");
        EXPECT_EQ(retries, i);
        // Stops here if the window did not come back, since the next round presses this button.
        ASSERT_TRUE(ui->Find("btnEnter"));
        client.Pass(3); // a second press right after the first would be ignored
    }
}

/// A new line must be visible even if the window of lines is closing at that moment.
TEST_F(Tips, NoLineGoesWithTheWindowThatCloses)
{
    for (int frame = 0; frame < 12; ++frame) {
        TipPort::ViewSys("first");
        // Waiting for the state and not for a fixed time makes the delay below count from the
        // frame in which the last label went.
        client.PassUntil([&] { return !ui->object->FindAll<Label>().empty(); });
        client.PassUntil([&] { return ui->object->FindAll<Label>().empty(); });
        // The twelve rounds wait 0 to 11 frames, up to about 0.18 s, so the second line meets the
        // closing window at different stages.
        client.Pass(frame / 60.);
        TipPort::ViewSys("second");
        client.Pass(0.3);
        EXPECT_EQ(ui->object->FindAll<Label>().size(), 1u) << frame;
        client.Pass(3);
    }
}

TEST_F(Tips, NewsWaitsForTheNoticeBar)
{
    TipPort::ViewGoto(New<TipGotoData>("too early", 5));
    client.Pass(0.5);
    EXPECT_FALSE(UIViewManager::FindPanel("TipGoto")) << "before there is a town, nobody can go anywhere";
    // Calls the bar directly, which works without a town, unlike the call above.
    const auto tell = [](const char* text) { TipGoto::Show(New<TipGotoData>(text, 5, "", false, TipGotoType::Flower999)); };
    tell("one");
    client.Pass(0.5);
    tell("two");
    TipGoto::SetShowHide(false);
    // News told while the bar is hidden is dropped, whereas "two", told just before the hiding, is
    // kept and appears once the bar is back.
    tell("never");
    client.Pass(0.5);
    EXPECT_FALSE(ui->Find("txtInfo"));
    TipGoto::SetShowHide(true);
    client.Pass(0.5);
    EXPECT_EQ(ui->TextOf("txtInfo"), "two");
    client.Pass(7);
    EXPECT_FALSE(UIViewManager::FindPanel("TipGoto"));

    // News about a treasure are shown again when the player comes back from another screen.
    if (!templates.Has("GulfTreasure"))
        templates.LoadText("gulf", "<UIView name='GulfTreasure' duration='0'/>");
    // An empty view of this name is enough, as only its being open matters here.
    UIViewSwitcher::LoadToState(UIController::Canvas(), "GulfTreasure", ViewState::Show);
    TipGoto::Show(New<TipGotoData>("a chest", 10));
    client.Pass(1);
    // The ten seconds of the news run on while it is hidden. At the first check 1 + 5 + 0.5 = 6.5
    // s have passed and it is still there, at the second 12 s and it is gone.
    for (const bool isStillThere : { true, false }) {
        TipGoto::SetShowHide(false);
        client.Pass(5);
        TipGoto::SetShowHide(true);
        client.Pass(0.5);
        EXPECT_EQ(bool(ui->Find("TipGoto")), isStillThere);
    }
}

/// The fixture for tips about things: the player "known", with all possessions, in town and connected.
class ThingTips : public Tips {
protected:
    ThingTips()
    {
        client.world.Get<Popups>().areOff = true;
        client.SignIn("known");
        // An ASSERT cannot stand in a constructor, because it returns from the function, so a
        // failure here does not stop the setup.
        EXPECT_TRUE(client.Connect());
        json::object reply = LoginReply("known");
        SocketController::before(reply);
        UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
        client.Pass(1);
    }
    ~ThingTips() override
    {
        // Runs after each test of this fixture, while the client still exists. Five seconds are
        // enough for award tips to go, so whatever is left then is stuck.
        client.Pass(5);
        EXPECT_FALSE(ui->Find("UIViewNoTouch"));
        EXPECT_FALSE(ui->Find("TipUp"));
    }

    int64_t Held(const std::string& thing) { return DataPort::item->GetUserHasNum(thing); }
};

TEST_F(ThingTips, SellsAsManyAsWasChosen)
{
    const int64_t before = Held("i_1012"), gold = Held("gold");
    MainController::OpenUI("TipSellItem", { .data = DataPort::item->GetUserBag(1012) });
    client.Pass(0.5);
    // The amount starts at one, so three presses make four, the number missing from the bag below.
    for (int i = 0; i < 3; ++i)
        Click("btnAdd");
    ui->Click("btnSell");
    client.Pass(0.5);
    EXPECT_EQ(Held("i_1012"), before - 4);
    EXPECT_GT(Held("gold"), gold);
    EXPECT_FALSE(UIViewManager::FindPanel("TipSellItem"));
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TipUp"));
}

TEST_F(ThingTips, TellsWhatCameThoughThePlayerDidNotWait)
{
    // Presses a button while the server holds its answer back, and hides the window before the
    // answer comes. Nothing may be told until then, but afterwards the award must be shown
    // although its window is gone. The last wait clears the tip, or the next round would find it
    // too early.
    const auto closed = [&](const std::string& view, const char* button) {
        client.Pass(0.5);
        client.servers.game.holdsBack = true;
        ui->Click(button);
        UIViewSwitcher::SetState(view, ViewState::Hide);
        client.Pass(0.3);
        EXPECT_FALSE(ui->Find("TipUp")) << view;
        client.servers.game.SendHeldBack();
        client.Pass(0.5);
        EXPECT_TRUE(ui->Find("TipUp")) << view;
        client.Pass(5);
    };
    MainController::OpenUI("TipSellItem", { .data = DataPort::item->GetUserBag(1012) });
    closed("TipSellItem", "btnSell");
    TipPort::ViewGetOrUse(DataPort::item->GetUserBag(1304));
    closed("TipUseGet", "btn_Use");
    MainController::OpenUI("RaidsV2", { .data = New<RaidsV2VO>(RaidsV2VO::Panel, DataPort::copy->GetCopyBuyID(101)) });
    closed("RaidsV2", "btnSweepOne");
}

TEST_F(ThingTips, TwoFingersPressOnce)
{
    int done = 0;
    TipItemBag::Show({ .award = "gold:5", .actionEnter = [&] { ++done; } });
    client.Pass(0.5);
    // Taken once before the presses, so both fingers touch the same spot whatever the window does
    // meanwhile.
    const glm::vec2 at = ui->Find("btnEnter")->OnScreen().Middle();
    // Both fingers are down before either is lifted, so two presses are under way when the first
    // one is answered.
    for (const int finger : { 0, 1 })
        ui->Down(finger, at);
    client.Pass(0.1);
    for (const int finger : { 0, 1 })
        ui->Up(finger, at);
    client.Pass(0.5);
    EXPECT_EQ(done, 1);
}

TEST_F(ThingTips, BoxAfterBoxIsToldInFewLines)
{
    // Equal awards are added up in one tip each, which leaves two tips for sixty awards. The one
    // read below is that of the item with 30 times 1, as the gold would come to 150.
    for (int i = 0; i < 30; ++i)
        TipPort::ViewAwardList("gold:5,i_1012:1");
    client.Pass(1);
    EXPECT_EQ(ui->object->FindAll<Tip>().size(), 2u);
    EXPECT_TRUE(ui->TextOf("txtNum").ends_with("x30")) << ui->TextOf("txtNum");
}

TEST_F(ThingTips, ShowsAtOnceWhereToGetWhatAScreenLacks)
{
    Rows<Base_getway>().Find(1)->viewname = "Main"; // tips show the places only while certain screens are open
    for (const int64_t more : { 0, 1 }) {
        // With 0 more the player holds just what is needed and no places are shown. With 1 more a
        // single piece is lacking, and the list opens along with the tip.
        SweepNeed::award = fmt::format("i_1001:{}", Held("i_1001") + more);
        TipPort::ViewData(Rows<Base_item>().Find(1001));
        client.Pass(0.5);
        EXPECT_EQ(GetWayTo::Activ(), more > 0);
        UIViewSwitcher::SetState("TipItem", ViewState::Hide);
        client.Pass(0.5);
    }
}

TEST_F(ThingTips, LeadsToWhereAThingIs)
{
    TipPort::ViewData(Rows<Base_item>().Find(1001));
    client.Pass(0.5);
    UIViewSwitcher::SetState("TipItem", ViewState::Hide); // closes only the list beside this tip
    TipPort::ViewGetWayTo("i_1001:1");
    client.Pass(0.5);
    EXPECT_EQ(ui->object->FindAll<GetWayCellTo>().size(), 1u);
    // Unfolds the place into its stages, which are counted before the first one is used.
    Click("head");
    const auto stages = ui->object->FindAll<GetWayCellToCopyBtn>();
    ASSERT_GT(stages.size(), 3u);
    stages.front()->onClickTo();
    client.Pass(0.5);
    EXPECT_TRUE(UIViewManager::HasPanelActiv("CopySelectV2"));
    // For a thing without places the window still opens, with an empty list, and can be closed.
    TipPort::ViewGetWayTo("i_999999:1");
    client.Pass(0.5);
    EXPECT_TRUE(ui->object->FindAll<GetWayCellTo>().empty());
    Click("btnClose");
    EXPECT_FALSE(UIViewManager::FindPanel("GetWayTo"));
}

TEST_F(ThingTips, OpenPlacesTakeThePlayerThereAndLockedOnesSayWhatTheyNeed)
{
    if (!templates.Has("Mission"))
        templates.LoadText("missions", "<UIView name='Mission' duration='0'/>");
    // Opens the places for the item and presses the one for missions. FAIL leaves only this
    // lambda, so the test itself goes on after it.
    const auto go = [&] {
        TipPort::ViewGetWayTo("i_1000:1"); // daily missions give it
        client.Pass(0.5);
        for (const auto& place : ui->object->FindAll<GetWayCellTo>())
            if (place->Data()->gotoType == GetWayToName::GoToType::Mission)
                return place->onClickTo();
        FAIL() << "the missions are not among the places";
    };
    // Sets the level to 1 and keeps the real one, which is put back before the second visit.
    const int32_t level = std::exchange(DataPort::user->data->lv, 1);
    go();
    client.Pass(0.5);
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TipSys")) << "says from which level on";
    EXPECT_TRUE(UIViewManager::HasPanelActiv("GetWayTo"));
    EXPECT_FALSE(UIViewManager::FindPanel("Mission"));
    Click("btnClose");

    DataPort::user->data->lv = level;
    go();
    client.Pass(0.5);
    // An open place closes the list of places on the way, while the locked one above left it open.
    EXPECT_TRUE(UIViewManager::HasPanelActiv("Mission"));
    EXPECT_FALSE(UIViewManager::FindPanel("GetWayTo"));
    MainController::CloseUI("Mission");
}
