#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/framework/views/uiviewcontroller.h"

class RedNodeController;
class RuneCells;
class StarImageV2;
struct User_pet;
struct HeroPetCardSort;

/// A hero's card: the picture, how far it has come, and how many cards are still missing. Lists show a HeroPetCardSort;
/// others set `userPet` and `basePet` and redraw it.
class HeroPetCard : public Cell {
public:
    void Show(const Any& given) override;
    void Show(Ptr<Base_pet> row, Ptr<User_pet> hero);
    virtual void UpdateUI();
    bool IsSummoned() const;
    /// Returns whether the player has all cards of the hero, but hasn't summoned it yet.
    bool CanBeCalled() const;
    /// Whether a rune slot is in that state (PetPort::RuneSlot).
    bool CanEquipRuneIndex(int32_t type) const;

    void HideCount() { progress->Shown(false); }
    void HideNews();

    /// The picture of a type of hero. Each type wears runes of its own.
    static const char* PictureOfType(int32_t heroType);
    /// Calls a hero whose cards are all there; once the server agrees, it steps forward. False when it can't be called.
    static bool Summon(const Ptr<Base_pet>& hero);
    /// Returns whether the hero can be got from the source with this code.
    static bool CheckSource(const Base_pet& row, int32_t code);
    /// Opens the hero's first source that is available now. Returns false if there is none.
    static bool SourceJump(const Base_pet& row);

    std::function<void(Ref<HeroPetCard>)> onClickCard;
    Ptr<User_pet> userPet; // null: the player has no card of it
    Ptr<Base_pet> basePet;
    bool hasRunes = true; // shows the rune slots
    int32_t pos = 0; // its place in the line-up that shows the card, from 1

protected:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override { OnClickCard(); }
    virtual void OnClickCard();
    /// Returns whether the player lacks the hero and can get it by luck alone, and says so.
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

/// The portrait of a hero whom the player needn't have.
class HeroPetCardInfo : public UIDataController<Base_pet> {
private:
    void UpdateUI() override;

    Ref<Image> img_petCard;
    Ref<QualityImage> img_quality;
    Ref<Label> img_name;
};
