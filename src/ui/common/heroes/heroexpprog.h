#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_pet;

/// A hero's level and experience: `<HeroExpProg id="expProg"/>`. When the hero gains some, the bar runs up level by level. It
/// shows none above `highest`, the player's own level.
class HeroExpProg : public DataBound<User_pet, Column> {
public:
    /// Shows a hero as it is, without running.
    void UpdateUIData(Ptr<User_pet> hero);
    /// The level that a hero's experience reaches.
    static int32_t GetCurLv(const User_pet& hero);

    int32_t LV() const { return currLv; }
    /// Inside that level.
    int32_t EXPCURR() const { return expcurr; }
    bool IsAnimating() const { return isAnimating; }
    bool IsExpFull() const { return !next_; }

    /// Each level that it reaches while it runs, and the end of the run.
    std::function<void(int32_t lv)> UpLvCallBack;
    std::function<void()> UpLvComplete;
    std::function<int32_t()> highest;
    bool animate = true;

protected:
    void UpdateUI() override;

private:
    void OnFrame() override;
    void OnDisable() override;
    void Take();
    void ShowLevel();
    bool CheckLvMax();
    void Stop();

    Ref<Bar> sldExp;
    Ref<Label> txtExpProg, txtExpStr, txtLv;
    Ref<Widget> effPlay;
    Ptr<Base_exp> next_; // the level that it runs to
    int32_t currLv = 0, curExp = -1, tarExp = -1, expcurr = 0; // experience since the first level
    bool isAnimating = false;
};
