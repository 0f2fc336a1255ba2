#pragma once

#include "data/base/fwdrows.h"
#include "features/activities/screens/panels.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class Glow;
class HeroModel;
class SliderBoxsController;
class StarImageV2;
struct Base_sign;
struct Base_sign_price;

/// A day of the month with its award.
class ActivCellSignMth : public UIDataController<Base_sign> {
private:
    void UpdateUI() override;
    bool IsNext() const;

    Ref<Label> txt_Name, txt_Vip;
    Ref<CommonCell> cell;
    Ref<Glow> fxSelect;
    Ref<Widget> imgComplete;
};

/// The boxes that a player gets for the number of days signed in a month.
class ActivSignMthBoxs : public Component {
private:
    void OnCreate() override;
    void setData();
    void onClickBox(int32_t index);

    Ref<SliderBoxsController> boxs;
    ClickGuard guard_ { 3 };
};

/// The monthly sign-in: the player signs in once a day, and can sign missed days for pearls. One of the prizes is a hero.
class ActivityPanelSignMth : public ActivityPanel {
public:
    void OpenActivity(ActivityType) override { setData(); }
    void OpenPlan(const Ptr<Base_plan>&) override { setData(); }
    /// Shows the sign-ins that the client knows, and then those in the server's reply.
    void setData();

private:
    void OnCreate() override;
    void OnStart() override;

    void callback();
    void OnRecordsChanged();
    void updataUI();
    void updataSignB();
    int32_t BeginRow() const;
    void onClickSign();
    void onClickBSignSpar();
    void Sign(const char* request, json::object parameters);
    void callbackSign(const json::object& reply);
    void OnClickOpenHelp();

    void UpdateHeroChip();
    void ShowHero(int32_t pid);
    void ShowCards(const Base_pet& hero);
    void OnClickCallHero();
    void onLoadModelComplete(Ref<HeroModel> model);

    Ref<TableView> tbView;
    Ref<Button> btn_sign, btn_signB, btn_call;
    Ref<Label> txt_singSpar, txt_signMonthNum, txt_DayNumber, txt_info, txt_icon_name, txt_icon_number;
    Ref<Widget> obj_hero, obj_cards;
    Ref<CommonCell> cardCell; // the hero whose cards are among the prizes
    Ref<HeroModel> _HeroModel;
    Ref<Glow> img_quality;
    Ref<StarImageV2> _StarImageV2;
    Ref<Bar> img_slider;
    std::vector<Ptr<Base_sign>> dataList;
    Ptr<Base_sign_price> signBsparVo; // the price of the next missed day
    Ptr<Base_pet> hero_;
    ClickGuard guard_ { 3 };
    int32_t soundPid = 0; // the hero whose voice was played last
    bool isaWake = true; // true until the list is filled for the first time, and scrolled to the next day
    bool isSignToday = false, noBuQian = true; // noBuQian: whether there are missed days to sign
};

/// The monthly sign-in as a screen of its own. It also opens automatically after the arrival in town, if the player hasn't signed in today.
class SignMthPanel : public UIViewController<> {
private:
    void OnBeforeShow() override;

    Ref<ActivityPanelSignMth> currPanel;
};
