#include "features/heroes/screens/panel/accountbar.h"

#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/texts/language.h"
#include "platform/world.h"
#include "ui/framework/views/uiview.h"

#include <fmt/format.h>

DESCRIBE(AccountBar, img_silder, txt_role_lv, txt_role_exp_number)

/// Returns the experience needed from a level to the next one, or 0 at the highest level.
int32_t AccountBar::Needed(int32_t lv)
{
    const auto next
        = lv < GameConfig::PET_LV_MAX ? DataPort::pet->ListBaseExp.First([lv](const Base_exp& row) { return row.lv == lv + 1; }) : nullptr;
    return next ? next->exp : 0;
}

/// Returns the account's level with the progress to the next one, such as 12.5.
float AccountBar::Progress() const
{
    const int32_t needed = Needed(goal_.lv);
    return float(goal_.lv)
        + (needed > 0 ? std::min(.999f, float(goal_.exp) / float(needed)) : .999f); // below 1, so that the level stays the same
}

void AccountBar::OnCreate() { UIView::HideEvent().Add(*this, &AccountBar::CatchUp); }

/// Called when a window closes: the player may have got experience there. Experience that is shown before the server's reply is kept.
void AccountBar::CatchUp()
{
    const auto& user = DataPort::user->data;
    if (user && std::pair(user->lv, int32_t(user->exp)) > std::pair(goal_.lv, goal_.exp))
        UpdateRoleExp();
}

void AccountBar::UpdateRoleExp()
{
    if (const auto& user = DataPort::user->data) // null while the player logs out
        goal_ = { user->lv, static_cast<int32_t>(user->exp) };
}

void AccountBar::UpdateExpEvent()
{
    UpdateRoleExp();
    shown_ = Progress();
    Draw();
}

void AccountBar::UpdateRoleExpFake(int32_t addExp)
{
    goal_.exp += addExp;
    for (int32_t needed = Needed(goal_.lv); needed > 0 && goal_.exp >= needed; needed = Needed(goal_.lv)) {
        goal_.exp -= needed;
        ++goal_.lv;
    }
}

void AccountBar::OnFrame()
{
    const float progress = Progress();
    if (shown_ == progress)
        return;
    shown_ = shown_ < progress ? std::min(progress, shown_ + world.clock.Delta()) : progress;
    Draw();
}

void AccountBar::Draw()
{
    const int32_t needed = Needed(goal_.lv);
    txt_role_lv->text = std::to_string(int32_t(shown_));
    img_silder->value = needed > 0 ? shown_ - std::floor(shown_) : 1;
    txt_role_exp_number->text = needed > 0 ? fmt::format("{}/{}", goal_.exp, needed) : M::Language::DebugGet(1018); // "Highest level"
}
