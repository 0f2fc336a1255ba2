#pragma once

#include "data/base/fwdrows.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_pet;

/// The card of a hero who fights for the player on trial. It shows only the picture, the name and the quality.
class ShiLianHeroCard : public Cell {
public:
    void UpdateUI();

    // called by the screen that shows the card, as the card doesn't call it by itself
    std::function<void(Ref<ShiLianHeroCard>)> onClickCard;
    Ptr<User_pet> userPet; // null if the player has no card of the hero
    Ptr<Base_pet> basePet;

private:
    Ref<Image> cardIcon;
    Ref<QualityImage> qualityImage;
    Ref<Label> txtName;
};

struct ShiLian_CardCellVO {
    Ptr<User_pet> data;
    bool isTitle = false; // whether this entry is a title for the heroes below it
    std::function<void(Ref<ShiLianHeroCard>)> action;
};

/// A row in a list of heroes on trial: a title, or the card of a hero.
class ShiLian_CardCell : public UIDataController<ShiLian_CardCellVO> {
public:
    const Ref<ShiLianHeroCard>& Card() const { return card; }

private:
    void UpdateUI() override;

    Ref<Widget> objTitle, objCont;
    Ref<ShiLianHeroCard> card;
};
