#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class List;
struct User_pet;

/// The cards of one hero that lie beside the furnace.
struct ForgeCellVo {
    Ptr<User_pet> up;
    int32_t card = 0; // without those in the furnace
    bool IsShow = false; // goes into the next fusion of all
};

class ForgeCell : public UIDataController<ForgeCellVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> icon;
    Ref<Label> txt_number;
    Ref<Widget> img_select;
};

/// Who may come out of the furnace; no row is anybody.
struct ForgeTargetVo {
    Ptr<Base_pet> row;
};

class ForgeTargetCell : public UIDataController<ForgeTargetVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Widget> obj, chosen;
};

/// Two to six cards of heroes become one of another. Or all cards of one quality at once.
class Forge : public UIViewController<> {
private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void onChangePet();
    void ShowDay();

    // What goes in.
    void ShowCards();
    void OnPickCard(int32_t row);
    void OnClickSlot(int32_t index);
    std::vector<int32_t> InSlots() const;
    int32_t LowestQuality() const;
    void SlideListHandle();

    // What comes out.
    void ShowTargets(const std::vector<Ptr<Base_pet>>& heroes, bool hasAnybody);
    void OnPickTarget(int32_t row);
    bool IsNamed() const { return SelectNumber > 0; }
    int32_t Remainder() const;

    // How often.
    void OnClickAdd() { SetNumber(number_ + 1); }
    void OnClickSub() { SetNumber(number_ - 1); }
    void SetNumber(int32_t number);
    void FreeForgeExpense();

    // All of one quality.
    void OnClickMode(int32_t mode);
    void OnClickQuality(int32_t quality);
    int32_t Fusions() const;

    void OnClickForge();
    void ForgeSome();
    void ForgeAll();
    void Send(const std::string& request, json::object wish);

    Ref<List> cards, targets;
    std::vector<Ref<CommonCell>> slots;
    std::vector<Ref<Widget>> qualities;
    Ref<Widget> ordinary, quick, fire, objCount;
    Ref<Label> txt_number, txt_day_max, txt_forgemax_number, txt_count, txtTarget;
    Ref<Button> btnForge;
    std::vector<Ptr<ForgeCellVo>> forgeCellVos;
    std::array<int32_t, 6> in_ {}; // the heroes whose cards lie in the slots, or 0
    int32_t SelectNumber = -1; // the hero who is to come out; -1: anybody
    int32_t cellNumber_ = 0, number_ = 1, quality_ = 1;
    bool isQuick_ = false;
};
