#pragma once

#include "platform/ui/widgets.h"

struct Base_tower;
struct User_pet;

/// Returns the fill of a bar that shows this share of a hero's life, from 0 to 1. It warns when little is left.
const char* FillOfLife(float share);

/// Shows how much life a hero has left in the tower, with a button that heals or revives the hero.
class FormationTowerCell : public Column {
public:
    void SetData(Ptr<User_pet> hero);

    float wounded = 30; // the percentage of life up to which a hero can be healed

private:
    void OnClickBtn();
    Ptr<Base_tower> Offer() const;
    void Pay(int32_t price);

    Ref<Bar> slideHp;
    Ref<Button> btnReset;
    Ref<Label> txtMoney;
    Ptr<User_pet> data;
};
