#include "game/uiviewname.h"
#include "platform/ui/widgets.h"
#include "testing/ports.h"
#include "ui/common/dialogs/tipwindows.h"
#include "ui/common/notices/tipport.h"

TEST_F(PortsTest, TheButtonsOfTheNoticesAreGreyWhenNothingIsLeftToTakeOrToGive)
{
    AnswerRequestsOf("known");
    Enter("known");
    OpenTip(UIViewName::SOCIAL, {}, TipPort::tipCanvasTf());
    client.Pass(1);
    client.ui->Click("tabNotices");
    client.Pass(1);
    int32_t pressed = 0;
    for (const Ref<Button>& button : client.ui->Find("s_notice")->object->FindAll<Button>()) {
        if (button->text != "Take all gifts" && button->text != "Give to all")
            continue;
        ++pressed;
        EXPECT_FALSE(button->grey) << button->text;
        client.ui->Click(*button);
        client.Pass(1);
        EXPECT_TRUE(button->grey) << button->text;
    }
    EXPECT_EQ(pressed, 2);
}
