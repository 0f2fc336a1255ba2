#pragma once

#include "features/heroes/screens/forge/slidelist.h"
#include "platform/data.h"
#include "ui/common/widgets/clickguard.h"

class List;
struct User_pet;

/// The player's cards of one hero, in the list beside the furnace.
struct ForgeCellVo {
    Ptr<User_pet> up;
    int32_t card = 0; // the number of cards, without those in the furnace
    bool IsShow = false; // whether the player has chosen these cards
};

class ForgeCell : public UIDataController<ForgeCellVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> icon;
    Ref<Label> txt_number;
    Ref<Widget> img_select;
};

/// The fusion furnace. It turns two to six cards of heroes into a card of another hero. The quick mode uses all cards of one quality.
class Forge : public UIViewController<> {
public:
    using Cards = std::vector<Ptr<ForgeCellVo>>;

    /// Returns how many fusions are possible with the chosen cards of a quality. If the player names the hero (`isNamed`), there is also a
    /// daily limit.
    static int32_t Fusions(const Cards& cards, int32_t quality, bool isNamed);
    /// Returns the text for the number of fusions: "Fusions: 4/6".
    static std::string CountText(int32_t times, bool isNamed);
    static void ShowAwards(const json::object& reply);

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void onChangePet();
    void OnRecordsChanged() override;
    void ShowDay();

    // The cards that are used up
    void ShowCards();
    void OnPickCard(int32_t row);
    void OnClickSlot(int32_t index);
    std::vector<int32_t> InSlots() const;
    int32_t LowestQuality() const;
    void SlideListHandle();

    // The hero whose card results
    void OnTarget();
    bool IsNamed() const { return targets->SelectNumber() > 0; }
    static int32_t Remainder();

    // The number of fusions
    void OnClickAdd() { SetNumber(number_ + 1); }
    void OnClickSub() { SetNumber(number_ - 1); }
    void SetNumber(int32_t number);
    void FreeForgeExpense();

    // The quick mode, which uses all cards of one quality
    void OnClickMode(int32_t mode);
    void OnClickQuality(int32_t quality);

    void OnClickForge();
    void ForgeSome();
    void ForgeAll();

    Ref<List> cards;
    Ref<ForgeSlideList> targets;
    std::vector<Ref<CommonCell>> slots;
    std::vector<Ref<Widget>> qualities;
    Ref<Widget> ordinary, quick, fire, objCount, btnForge;
    Ref<Label> txt_number, txt_day_max, txt_forgemax_number, txt_count, txtTarget;
    Cards forgeCellVos;
    std::array<int32_t, 6> in_ {}; // the ids of the heroes whose cards are in the slots; 0 for an empty slot
    int32_t cellNumber_ = 0, number_ = 1, quality_ = 1;
    bool isQuick_ = false;
    ClickGuard guard_;
};
