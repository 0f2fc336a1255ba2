#pragma once

#include "data/base/fwdrows.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/framework/views/uiviewcontroller.h"

class RedNodeController;
class RuneCells;
class StarImageV2;
struct User_pet;
struct HeroPetCardSort;

/// A hero's card: the picture, the hero's progress, and how many cards are still missing. Lists fill it with a HeroPetCardSort; other
/// callers set `userPet` and `basePet`, and then call UpdateUI.
class HeroPetCard : public Cell {
public:
    void Show(const Any& given) override;
    void Show(Ptr<Base_pet> row, Ptr<User_pet> hero);
    /// Shows the card. Heroes whom the player hasn't summoned are grey, with the number of cards that are still missing and where to
    /// get them.
    virtual void UpdateUI();
    bool IsSummoned() const;
    /// Returns whether the player has all cards of the hero, but hasn't summoned it yet.
    bool CanBeCalled() const;
    /// Returns whether one of the hero's rune slots is in that state (PetPort::RuneSlot).
    bool CanEquipRuneIndex(int32_t type) const;

    void HideCount() { progress->Shown(false); }
    void HideNews();

    /// Returns the picture for a type of hero. Each type wears runes of its own.
    static const char* PictureOfType(int32_t heroType);
    /// Summons a hero of whom the player has all cards, and shows the hero once the server has agreed. Returns false when that isn't
    /// possible.
    static bool Summon(const Ptr<Base_pet>& hero);
    /// Returns whether the hero can be got from the source with this code.
    static bool CheckSource(const Base_pet& row, int32_t code);
    /// Opens the hero's first source that is available now. Returns false if there is none.
    static bool SourceJump(const Base_pet& row);

    std::function<void(Ref<HeroPetCard>)> onClickCard;
    Ptr<User_pet> userPet; // null if the player has no card of the hero
    Ptr<Base_pet> basePet;
    bool hasRunes = true; // whether to show the rune slots
    int32_t pos = 0; // the hero's place in the line-up that shows the card, from 1

protected:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override { OnClickCard(); }
    virtual void OnClickCard();
    /// If the player lacks the hero and no screen offers it, shows a notice that says so, and returns true.
    bool IsOutOfReach() const;

    void SetGray(bool isGrey);
    void ShowCount(int32_t has, int32_t need);
    void ShowSummoned();

    Ref<Image> cardIcon, imgHeroType;
    Ref<QualityImage> qualityImage;
    Ref<StarImageV2> starImage;
    Ref<Label> txtName, txtLv, txtFight, getSource;
    Ref<Widget> callImg, objFightOut;
    Ref<RuneCells> runeCells;
    Ref<RedNodeController> rnode;
    Ref<Bar> progress;
};

/// A card with the portrait of a hero whom the player needn't have.
class HeroPetCardInfo : public UIDataController<Base_pet> {
private:
    void UpdateUI() override;

    Ref<Image> img_petCard;
    Ref<QualityImage> img_quality;
    Ref<Label> img_name;
};
