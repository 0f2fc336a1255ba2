#pragma once

#include "data/shop/openshop.h"
#include "platform/hold.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class HeroModel;
class ShotScreen;
class QualityImage;
class Sparks;

/// A skill of the hero, with its name and description.
class HeroSkillRow : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Image> icon;
    Ref<Label> txtName, txtInfo;
};

/// The texts about the hero: the description of a new one, or the number of cards that the player has now.
class CardCollectionEff_info : public Column {
public:
    void SetData(const Base_pet& hero, bool isNew);
    /// Animates the bar from the old number of cards to the new one.
    void CollectShow();

private:
    void ShowSkills(const Base_pet& hero);

    Ref<QualityImage> quality;
    Ref<Label> txtHeroName, txtHeroCareer, txtInfo, txt_number, txt_add_number;
    Ref<Widget> obj_collect, obj_collect1; // obj_collect: the number of cards; obj_collect1: the description
    Ref<List> skillGroup;
    Ref<Bar> img_slider;
    float before_ = 0, after_ = 0;
};

/// Presents a drawn hero. A new hero is summoned from its cards in an animation. If the player already has the hero, it is shown with the
/// cards that he gets instead.
class CardCollectionEff : public UIViewController<CardCollectionEffVo> {
public:
    void OnBackKey() override { onClickClose(); }

private:
    void UpdateUI() override;
    void OnAfterHide() override;
    void OpenCards();
    /// Counts one card, and starts the animation of the next one.
    void UpdateNumber();
    void Land(Ref<CommonCell> card, bool isFirst);
    void CallHeroEvent();
    void Arrive();
    void onClickClose();

    Ref<HeroModel> heroModel;
    Ref<Widget> CardCollection, obj_L2; // CardCollection: the part with the flying cards; obj_L2: the part with the hero
    Ref<Label> txt_number, txtGoOn;
    Ref<ShotScreen> btnShader; // the share button
    Ref<Widget> light, coll;
    Ref<CommonCell> coll_cell;
    Ref<CardCollectionEff_info> card;
    Ref<Sparks> burst, ring, sparks;
    int32_t iNumber = 0, flying_ = 0;
    bool isClickClose = false, isCalled_ = false;
    Hold attention_;
};
