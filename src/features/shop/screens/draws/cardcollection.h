#pragma once

#include "features/shop/model/openshop.h"
#include "platform/hold.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class HeroModel;
class ShotScreen;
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

/// What the celebration says about the hero: who it is, or how many of its cards the player has now.
class CardCollectionEff_info : public Column {
public:
    void SetData(const Base_pet& hero, bool isNew);
    /// Lets the cards run up to their new number.
    void CollectShow();

private:
    void ShowSkills(const Base_pet& hero);

    Ref<QualityImage> quality;
    Ref<Label> txtHeroName, txtHeroCareer, txtInfo, txt_number, txt_add_number;
    Ref<Widget> obj_collect, obj_collect1; // how many cards there are; who it is
    Ref<List> skillGroup;
    Ref<Bar> img_slider;
    float before_ = 0, after_ = 0;
};

/// Celebrates a drawn hero. A new one is put together from its cards; a hero whom the player has already is shown with the cards that it
/// was turned into.
class CardCollectionEff : public UIViewController<CardCollectionEffVo> {
public:
    void OnBackKey() override { onClickClose(); }

private:
    void UpdateUI() override;
    void OnAfterHide() override;
    void OpenCards();
    /// Counts one card, and sends the next one flying.
    void UpdateNumber();
    void Land(Ref<CommonCell> card, bool isFirst);
    void CallHeroEvent();
    void Arrive();
    void onClickClose();

    Ref<HeroModel> heroModel;
    Ref<Widget> CardCollection, obj_L2; // the cards; the hero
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
