#pragma once

#include "data/fights/property.h"
#include "features/heroes/screens/panel/heropanel.h"
#include "platform/hold.h"

class AttributeRows;
class StarImageV2;

/// The page on which the player pays with cards and gold for the next star of a hero.
class HeroPanel_RisingStar : public HeroPanelPage {
private:
    void UpdateUI() override;
    void OnCreate() override;
    void OnClickRisingStar();
    void OnRisen();
    void ShowNews();
    void OnViewHidden(const std::string& name);
    void SetProperty(const Property& before, const Property& after);
    void OnClickGetRoad();

    Ref<StarImageV2> stars;
    Ref<Label> txtRank, txtNext, txtCard, txtGold, txtExp, txtInfo;
    Ref<Bar> cardBar;
    Ref<Widget> btn_up_cost, wayOn, floating;
    Ref<Button> btnUp;
    Ref<AttributeRows> values;
    std::vector<Ref<Widget>> img_military; // a mark for each kind of star; those that the hero hasn't reached are pale
    std::vector<std::string> news_; // names of windows about the last star that are still to be shown; the first one is open
};

/// A window that opens when a hero has reached the first star of a new kind.
class HeroPanel_RisingStarUp : public UIViewController<User_pet> {
public:
    void OnBackKey() override { OnClickCloseUI(); }

private:
    void UpdateUI() override;
    void OnAfterHide() override;
    void DelayTime();
    void OnClickCloseUI();

    Ref<class HeroModel> heroModel;
    Ref<Label> txtName, txtRank, txtGoOn;
    Ref<StarImageV2> stars;
    Ref<Widget> light, img_max;
    Ref<class Sparks> burst;
    bool isClickClose = false;
    Hold attention_;
};
