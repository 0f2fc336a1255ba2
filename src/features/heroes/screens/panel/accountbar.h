#pragma once

#include "platform/ui/widgets.h"

/// The level and experience of the player's account, which grow when heroes are improved: `<AccountBar id="account"/>`. Changes are
/// animated, with one second for a level.
class AccountBar : public Row {
public:
    /// Shows the experience of the player's record without an animation.
    void UpdateExpEvent();
    /// Shows the experience of the player's record with an animation. To be called after a reply that has brought experience.
    void UpdateRoleExp();
    /// Shows experience that was just gained, before the server has answered.
    void UpdateRoleExpFake(int32_t addExp);
    /// The account's level, which the bar shows when its animation has ended. Heroes can't be raised above it.
    int32_t nowLv() const { return goal_.lv; }

private:
    struct Place {
        int32_t lv = 1, exp = 0; // lv: the level; exp: the experience since that level was reached
    };
    void OnCreate() override;
    void CatchUp();
    void OnFrame() override;
    void Draw();
    static int32_t Needed(int32_t lv);
    float Progress() const;

    Ref<Bar> img_silder;
    Ref<Label> txt_role_lv, txt_role_exp_number;
    Place goal_;
    float shown_ = 1; // the level and progress that the bar shows now; 12.5 is half way from level 12 to 13
};
