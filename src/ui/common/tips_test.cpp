#include "testing/game.h"
#include "ui/common/tipport.h"
#include "ui/framework/maincontroller.h"
#include "ui/framework/uicontroller.h"

namespace {

class Tips : public GameTest {
protected:
    Tips() { client.Pass(3); } // so that the clock of presses runs

    void Click(std::string_view id)
    {
        ui->Click(id);
        client.Pass(0.5);
    }

    void ClickBeside()
    {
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

TEST_F(Tips, WhatMustBeAnsweredIsNotPushedAside)
{
    int retries = 0;
    const auto retry = [&] { ++retries; };
    TipPort::ViewRetry("The network is weak.", retry);
    TipPort::ViewRetry("The network is weak.", retry);
    TipPort::ViewDialogTop("Not enough gold.");
    client.Pass(0.5);
    ClickBeside();
    EXPECT_EQ(ui->TextOf("txtContent"), "The network is weak.");
    Click("btnEnter");
    EXPECT_EQ(retries, 1);
    EXPECT_EQ(ui->TextOf("txtContent"), "Not enough gold.");
    TipPort::ViewDialogTop("Not enough spar.");
    client.Pass(0.5);
    EXPECT_EQ(ui->TextOf("txtContent"), "Not enough spar.");
    Click("btnCancel");
    EXPECT_FALSE(UIViewManager::FindPanel("TipDialogTop"));
}
