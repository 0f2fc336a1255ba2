#pragma once

#include "platform/ui/list.h"

class CommonCell;
class StarImageV2;
struct User_pet;

/// One portrait in the list.
class HeroPetHeadCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<CommonCell> cell;
    Ref<StarImageV2> stars;
    Ref<Widget> selectObj;
};

/// A list of portraits for a screen that shows one of several heroes, with buttons for the previous and the next one: `<HeroPetHeadList
/// id="heads" cell="HeroPetHeadCell"/>`.
class HeroPetHeadList : public List {
public:
    void SetData(const Ptr<User_pet>& select, std::vector<Ptr<User_pet>> heroes);
    /// Selects a hero without emitting SelectHeadEvent.
    void SetCurrSelect(const Ptr<User_pet>& select);
    /// Handler of the buttons for the previous and the next hero.
    void OnClick_L_R(bool isLeft);
    bool HasNext(bool isLeft) const;
    /// Hides the list by sliding it away, or shows it again.
    void OnClickShowOrClose();

    /// Emitted when the player selects another hero. The screen decides whether to show that one, and then calls SetCurrSelect.
    Signal<Ptr<User_pet>> SelectHeadEvent;

protected:
    void OnCreate() override;

private:
    void OnDisable() override { isTween_ = false; }
    void OnPick(int32_t row);

    std::vector<Ptr<User_pet>> heroes_;
    int32_t current_ = -1;
    bool isOut_ = true, isTween_ = false;
};
