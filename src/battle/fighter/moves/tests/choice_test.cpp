#include "battle/fighter/moves/movechoice.h"

#include <gtest/gtest.h>

using namespace M;
using Enums::ButtonPress;
using Press = MoveChoice::Input;
using enum Enums::ButtonPress;

namespace {

using Buttons = std::vector<ButtonPress>;

Ptr<MoveInfo> Move(std::string name, Buttons execution, Buttons sequence = {}, std::vector<std::string> previous = {})
{
    const auto move = New<MoveInfo>();
    move->moveName = std::move(name);
    move->buttonExecution = std::move(execution);
    move->buttonSequence = std::move(sequence);
    move->previousMoves = std::move(previous);
    return move;
}

}

TEST(MoveChoice, WhatAsksForMoreIsTriedFirst)
{
    std::vector<Ptr<MoveInfo>> moves { Move("punch", { Button1 }), Move("kick", { Button1 }), Move("both", { Button1, Button2 }),
        Move("next", { Button1 }, {}, { "punch" }), Move("wave", { Button1 }, { Down, Foward }), Move("slide", { Button1 }, { Down }) };
    MoveChoice::Sort(moves);
    std::string order;
    for (const auto& move : moves)
        order += move->moveName + " ";
    EXPECT_EQ(order, "wave slide next both kick punch ") << "of equals the last one";
}

TEST(MoveChoice, ButtonsComeInAnyOrder)
{
    const auto move = Move("throw", { Button2, Button1 });
    EXPECT_TRUE(MoveChoice::FitsButtons(*move, { Button1, Button2 }));
    EXPECT_FALSE(MoveChoice::FitsButtons(*move, { Button1 }));
}

TEST(MoveChoice, SequencesAreFoundInTheHistory)
{
    struct Case {
        const char* what;
        std::vector<ButtonSequenceRecord> history;
        bool isLenient;
        bool fits;
    };
    const Case cases[] {
        { "exactly", { { Down }, { Foward } }, false, true },
        { "after something else", { { Back }, { Down }, { Foward } }, false, true },
        { "the wrong way round", { { Foward }, { Down } }, false, false },
        { "too short", { { Foward } }, false, false },
        { "with a stray button", { { Down }, { Back }, { Foward } }, false, false },
        { "with a stray button, leniently", { { Down }, { Back }, { Foward } }, true, true },
        { "too long ago", { { Down }, { Back }, { Back }, { Back }, { Back }, { Foward } }, true, false },
        { "its first button held", { { Down }, { Down, 0.1f }, { Down, 0.2f }, { Foward } }, false, true },
        { "another one held", { { Down }, { Foward }, { Foward, 0.1f } }, false, true },
    };
    const auto move = Move("wave", { Button1 }, { Down, Foward });
    for (const Case& test : cases) {
        move->allowInputLeniency = test.isLenient;
        EXPECT_EQ(MoveChoice::FitsSequence(*move, test.history, Press::Down), test.fits) << test.what;
    }
}

TEST(MoveChoice, ChargedMovesWantTheirButtonHeld)
{
    struct Case {
        float held;
        Press input;
        bool charged, quick;
    };
    const Case cases[] {
        { 0.69f, Press::Up, false, false },
        { 0.7f, Press::Up, true, false },
        { 0.49f, Press::Held, false, true },
        // when the button has just been pressed, the time doesn't matter yet
        { 0.5f, Press::Held, false, false },
        { 0.1f, Press::Down, true, true },
    };
    const auto charged = Move("charged", { Button1 }), quick = Move("quick", { Button1 });
    charged->chargeMove = true;
    quick->buttonValidTiming = 0.5f;
    for (const Case& test : cases) {
        const std::vector<ButtonSequenceRecord> history { { Button1, 5 }, { Button1, test.held }, { Button2, 9 } };
        EXPECT_EQ(MoveChoice::FitsHold(*charged, history, test.input), test.charged) << test.held;
        EXPECT_EQ(MoveChoice::FitsHold(*quick, history, test.input), test.quick) << test.held;
    }
    EXPECT_FALSE(MoveChoice::FitsHold(*charged, {}, Press::Down));
    EXPECT_TRUE(MoveChoice::FitsHold(*quick, {}, Press::Down));

    const auto sequence = Move("rush", { Button1 }, { Back });
    sequence->chargeMove = true;
    EXPECT_TRUE(MoveChoice::FitsSequence(*sequence, { { Back }, { Back, 0.8f } }, Press::Down));
    EXPECT_FALSE(MoveChoice::FitsSequence(*sequence, { { Back }, { Back, 0.3f } }, Press::Down));
}

TEST(MoveChoice, AMoveKnowsItsSkillAndItsWindows)
{
    MoveInfo move;
    EXPECT_EQ(move.CurrentDataID1(), "");
    move.dataId = "100101";
    EXPECT_EQ(move.CurrentDataID1() + "/" + move.CurrentDataID2(), "100101/100101");
    move.dataId = "100101_b";
    EXPECT_EQ(move.CurrentDataID1() + "/" + move.CurrentDataID2(), "100101/b");

    move.totalFrames = 20;
    move.currentFrame = 19;
    EXPECT_FALSE(move.cancelable() || MoveInfo::IsInCancelableFrame(&move));
    move.cancelable(true);
    EXPECT_TRUE(move.cancelable());
    EXPECT_FALSE(MoveInfo::IsInCancelableFrame(&move)) << "an open link is not the window";
    move.cancelableFrame = 19;
    EXPECT_TRUE(MoveInfo::IsInCancelableFrame(&move) && MoveInfo::IsInCancelableFrame(nullptr));
}
