/*
 * Builds a small column from template text and checks two timed widgets in it, a button that
 * repeats while held and a countdown to a moment of server time. Both report to the component
 * through methods that the template names.
 */
#include "game/singleton.h"
#include "platform/ui/templates.h"
#include "testing/game.h"
#include "ui/common/widgets/btnlongpress.h"
#include "ui/common/widgets/countdown.h"

namespace {

class Buyer : public Component {
public:
    void OnPlus() { ++count; }
    void OnOver() { ++ended; }

    int32_t count = 0, ended = 0;
    Ref<Countdown> timer;
};

}

DESCRIBE(Buyer, timer, OnPlus, OnOver)

TEST_F(GameTest, AHeldButtonRepeatsAndACountdownEnds)
{
    if (!templates.Has("TestBuyer"))
        templates.LoadText("test buyer", R"xml(<Column name="TestBuyer" class="Buyer" at="center">
            <Button id="btnPlus" text="+" click="OnPlus"><BtnLongPress callBack="OnPlus"/></Button>
            <Label id="txtTime"><Countdown id="timer" over="OnOver" pattern="in {0}"/></Label></Column>)xml");
    const auto buyer = templates.Make("TestBuyer", *client.ui)->Find<Buyer>();
    client.Pass(0.1);
    client.ui->Click("btnPlus");
    EXPECT_EQ(buyer->count, 1);
    // The click before left the count at 1, so the hold adds four to seven calls. A range allows
    // for the frame in which a repeat falls.
    client.ui->LongPress("btnPlus", 1.05);
    EXPECT_GE(buyer->count, 5);
    EXPECT_LE(buyer->count, 8);

    Singleton::Instance()->curServerTime(1'700'000'000);
    buyer->timer->Until(1'700'000'065);
    EXPECT_EQ(client.ui->TextOf("txtTime"), "in 00:01:05");
    // 65 seconds remain, so this goes one past the end: the text stays at zero and the end is told
    // once.
    client.Pass(66);
    EXPECT_EQ(client.ui->TextOf("txtTime"), "in 00:00:00");
    EXPECT_EQ(buyer->ended, 1);
}
