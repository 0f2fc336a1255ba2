#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class HeroModel;
struct User_pet;

/// How a hero is going to look: its three phases side by side, and what leads to each.
class HeroPetEvolution : public UIViewController<User_pet> {
private:
    void UpdateUI() override;

    std::vector<Ref<HeroModel>> model;
    std::vector<Ref<Label>> txtHero;
    Ref<Label> txtInfo;
};
