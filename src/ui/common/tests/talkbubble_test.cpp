/*
 * Feeds one long line to a talk bubble and checks that taps count only once it has appeared.
 */
#include "ui/common/dialogs/talkbubble.h"

#include "platform/ui/templates.h"
#include "testing/game.h"

struct TalkBubbleTest : GameTest { };

TEST_F(TalkBubbleTest, ALineIsCompletedOnceTheBubbleIsThere)
{
    const Ref<TalkPoPoV2> talk = templates.Make("TalkPoPoV2", world, client.ui->object)->Find<TalkPoPoV2>();
    talk->addOneData(false, "Oona", "One two three four five six seven eight nine ten eleven twelve");
    client.Pass(0.1);
    EXPECT_FALSE(talk->isCandNext());
    client.Pass(0.05);
    EXPECT_FALSE(talk->isCandNext()) << "a tap on a bubble that only appears does nothing";
    // By now 0.47 s have passed, so the next tap completes the line and the one after it may move
    // on.
    client.Pass(0.32);
    talk->isCandNext(); // completes the line
    EXPECT_TRUE(talk->isCandNext());
}
