#pragma once

#include "data/heroes/formationvo.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/framework/views/uiviewcontroller.h"

class FormationTowerCell;
class FormationV2;
class HeroCardList;
class HeroModel;

/// The card of a hero on the line-up screen.
class FormationCard : public HeroPetCard {
public:
    void UpdateUI() override;

private:
    void OnClickCard() override;
    bool IsInTower() const;

    Ref<Widget> objPos;
    Ref<Label> txtPos;
    Ref<FormationTowerCell> towerCell;
};

/// A place of the line-up, with the hero in it.
class FormationPlace : public Box {
public:
    /// `isTarget`: the next hero that the player chooses can get this place. `isDown`: the hero in it has no life left for this fight.
    void SetData(Ptr<User_pet> hero, bool isTarget, bool isDown);
    bool IsOpen() const;

    int32_t index = 1; // the number of the place; 4 is that of the lieutenant
    Signal<int32_t> picked;

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override { picked(index); }

    Ref<HeroModel> heroModel;
    Ref<Widget> objEmpty, objTarget, lockObj;
    Ref<Label> txtName, txtOpenTip;
};

/// The screen on which the player changes the line-up for a mode of the game.
class FormationV2 : public UIViewController<FormationV2VO> {
public:
    static Ref<FormationV2> Instance();
    ::FormationType FormationType() const { return formationType; }
    void UpdateUI() override;
    void UpdateUINull() override;

private:
    void OnCreate() override;
    void OnDestroy() override;
    void OnAfterShow() override;
    void OnBeforeHide() override { ShowBelow(true); }
    static void ShowBelow(bool isShown);
    void OnRecordsChanged() override;
    void OnHeroesChanged();
    void OnClickSortType(int32_t type, int32_t quality, bool lowestFirst);

    void InitFormationTip();
    void SetCurrPos();
    void ShowPlaces();
    void ShowCards();
    bool IsSingle() const;
    /// Returns whether a place, counted from 0, is one for fighters and not that of the lieutenant.
    bool IsMainPlace(size_t place) const;
    int32_t PlaceOf(int32_t pid) const;
    size_t FreePlace(bool isLieutenant) const;

    void OnClickCard(const Ref<HeroPetCard>& card);
    void OnClickPosCell(int32_t index);
    void Changed();
    void SaveToApi();
    void Saved();
    void OnClickFight();

    Ref<HeroCardList> cards;
    std::vector<Ref<FormationPlace>> posCells;
    Ref<Label> txtFight, txtNeed;
    Ref<Button> btnFight;
    // the heroes' ids by place, with "0" for an empty one; `OldPos` is the stored line-up, with commas between the ids
    std::vector<std::string> listPosCurr;
    std::string OldPos;
    ::FormationType formationType = FormationType::NORMAL;
    bool isLieutenantNext_ = false; // whether the next hero gets the lieutenant's place
    bool isChosen_ = false; // whether there are changes that will only be saved by the button
    // number of requests to save without a reply; meanwhile the screen shows the player's choice instead of the stored line-up
    int32_t pending_ = 0;
    bool isFightNext_ = false; // whether the fight should start as soon as the line-up is saved
    int32_t heroType = -1, heroQuality = -1;
    bool isLvUp = false;
};
