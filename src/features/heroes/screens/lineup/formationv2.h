#pragma once

#include "features/heroes/model/formationvo.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/framework/views/uiviewcontroller.h"

class FormationTowerCell;
class FormationV2;
class HeroCardList;
class HeroModel;

/// A hero's card on the line-up screen.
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

/// Where a hero stands.
class FormationPlace : public Box {
public:
    /// `isDown`: the hero has no life left for this fight.
    void SetData(Ptr<User_pet> hero, bool isTarget, bool isDown);
    bool IsOpen() const;

    int32_t index = 1; // 4 is the lieutenant's
    Signal<int32_t> picked;

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override { picked(index); }

    Ref<HeroModel> heroModel;
    Ref<Widget> objEmpty, objTarget, lockObj;
    Ref<Label> txtName, txtOpenTip;
};

/// The screen with the line-up for one mode of play.
class FormationV2 : public UIViewController<FormationV2VO> {
public:
    static Ref<FormationV2> Instance();
    ::FormationType FormationType() const { return formationType; }
    void UpdateUI() override;
    void UpdateUINull() override;

private:
    void OnCreate() override;
    void OnDestroy() override;
    void OnBeforeShow() override;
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
    /// Returns whether a place, counted from 0, is a fighter's and not the lieutenant's.
    bool IsMainPlace(size_t place) const;
    int32_t PlaceOf(int32_t pid) const;
    size_t FreePlace() const;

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
    std::vector<std::string> listPosCurr;
    std::string OldPos;
    ::FormationType formationType = FormationType::NORMAL;
    bool isLieutenantNext_ = false; // the next hero goes there
    bool isChosen_ = false; // there are changes that only the button saves
    int32_t pending_ = 0; // unanswered requests to save; until then the player's choice shows, not the record
    bool isFightNext_ = false; // as soon as the line-up is saved
    int32_t heroType = -1, heroQuality = -1;
    bool isLvUp = false;
};
