#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class HeroModel;
struct User_pet;

/// Shows a hero in its three phases side by side, with the steps that lead to each phase.
class HeroPetEvolution : public UIViewController<User_pet> {
private:
    void UpdateUI() override;

    std::vector<Ref<HeroModel>> model;
    std::vector<Ref<Label>> txtHero;
    Ref<Label> txtInfo;
};
