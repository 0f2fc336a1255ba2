#pragma once

#include "platform/ui/list.h"

class CommonCell;
class StarImageV2;
struct User_pet;

/// One head in the list.
class HeroPetHeadCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<CommonCell> cell;
    Ref<StarImageV2> stars;
    Ref<Widget> selectObj;
};

/// The heads of several heroes of whom a screen shows one, with buttons for the previous and the next:
/// `<HeroPetHeadList id="heads" cell="HeroPetHeadCell"/>`.
class HeroPetHeadList : public List {
public:
    void SetData(const Ptr<User_pet>& select, std::vector<Ptr<User_pet>> heroes);
    /// Selects a hero without telling listeners.
    void SetCurrSelect(const Ptr<User_pet>& select);
    void OnClick_L_R(bool isLeft);
    bool HasNext(bool isLeft) const;
    /// The strip slides away, or back.
    void OnClickShowOrClose();

    /// The player wants to see another one. The screen decides, and calls SetCurrSelect.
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
