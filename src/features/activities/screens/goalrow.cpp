/*
 * Fills the row's widgets from a goal's numbers, prize and state, and lets the button be pressed
 * only while the prize can be claimed.
 */
#include "features/activities/screens/goalrow.h"

#include "ui/common/things/cellitemlist.h"

#include <fmt/format.h>

DESCRIBE(GoalRow, claim, icon, medal, img, txt_title, txt_progress, viewAward, slide, btnEnter, completeImg, Claim)

void GoalRow::Show(const std::string& title, int64_t done, int64_t goal, const std::string& awards, State state)
{
    const bool isClaimable = state == State::Claimable, isClaimed = state == State::Claimed;
    medal->Shown(!icon.empty());
    img->src = icon;
    txt_title->text = title;
    // Progress beyond the goal is cut off: 12 of 10 shows as "10/10".
    txt_progress->text = fmt::format("{}/{}", std::min(done, goal), goal);
    // A goal of 0 shows a full bar instead of dividing by zero.
    slide->value = goal > 0 ? std::clamp(float(done) / float(goal), 0.f, 1.f) : 1;
    viewAward->setData(awards);
    completeImg->Shown(isClaimed);
    btnEnter->Shown(!isClaimed);
    btnEnter->grey = !isClaimable;
    btnEnter->touch = isClaimable ? Touchable::On : Touchable::Off;
    frame = isClaimable ? "cardon" : "card";
}
