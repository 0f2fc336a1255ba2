#pragma once

#include "features/shop/model/openshop.h"
#include "platform/hold.h"
#include "ui/framework/views/uiviewcontroller.h"

class HeroModel;
class QualityImage;
class Sparks;

/// A skill with its name and what it does.
class HeroSkillRow : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Image> icon;
    Ref<Label> txtName, txtInfo;
};

/// A hero has just joined: it steps forward, with its name and what it can do.
class HeroNewTip : public UIViewController<CardCollectionEffVo> {
private:
    void UpdateUI() override;
    void ShowSkills();
    void Arrive();
    void onClickClose();

    Ref<HeroModel> heroModel;
    Ref<Label> txtHeroName, txtHeroCareer, txtInfo, txtGoOn;
    Ref<QualityImage> quality;
    Ref<Widget> light, card;
    Ref<List> skillGroup;
    Ref<Sparks> burst, ring;
    bool isClickClose = false;
    Hold attention_;
};
