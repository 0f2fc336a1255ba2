#pragma once

#include "platform/ui/lights.h"
#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class HeroModel;
class TipProperty;

/// Two buttons, for one draw and for ten, one in front of the other. A press on the one behind only brings it to the front.
class CardDrawButtonController : public Row {
public:
    void SetData(const std::string& one, const std::string& ten);

    Signal<int32_t> OnClickButton; // called with 0 for one draw, or 1 for ten

private:
    void OnCreate() override { ChangeState(); }
    void OnClickButtonAction(int32_t value);
    void ChangeState();

    std::vector<Ref<Button>> buttonGroup;
    int32_t index = 0; // the button in front
};

/// Shows the possible prizes, one after the other.
class CardDrawBoxController : public Column {
public:
    void SetData(std::vector<std::string> awards);

private:
    void OnAnimationStart();

    Ref<CommonCell> cell;
    Ref<Label> txt_name;
    std::vector<std::string> dataList;
    size_t currentPosition = 0;
};

/// A drawn card. If the player already had it, he gets something else instead.
struct CardDrawTenCellVo {
    std::string awards, sameAward; // awards: what the player gets; sameAward: the drawn card, if that is something else

    bool IsConverted() const { return sameAward != "0" && !sameAward.empty(); }
    const std::string& Drawn() const { return IsConverted() ? sameAward : awards; }
};

class CardDrawTenCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<CommonCell> cell;
    Ref<Label> txtName;
    Ref<Widget> obj_translate;
};

/// The screen of draws for the collection. They cost pearls or friendship points.
class CardDrawController : public UIViewController<> {
private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnDisable() override;
    void SetFreeText();
    void OnClickBtnSpar(int32_t value) { Draw(/*isSpar=*/true, value == 1); }
    void OnClickBtnFriend(int32_t value) { Draw(/*isSpar=*/false, value == 1); }
    void Draw(bool isSpar, bool isTen);
    void OnDrawn(const json::object& reply);
    /// Shows the cards one after the other, then what the player gets for those that he already had, and finally the result.
    Routine Reveal(std::vector<Ptr<CardDrawTenCellVo>> cards);
    Routine SellOff(Ptr<CardDrawTenCellVo> card);
    void ShowResult(std::vector<Ptr<CardDrawTenCellVo>> cards);
    void OnClickSkip() { isSkipped_ = true; }
    /// The back button skips the animation, or leads from the result back to the draws.
    void OnClickReturn() { btnSkip->Shown() || btnOn->Shown() ? OnClickSkip() : OnClickBack(); }
    void OnClickAgain();
    void OnClickBack();
    void OnPickResult(int32_t index);
    Wait Pause(double seconds);

    Ref<Widget> contentContainer, reveal, result, objFree, objWait, objSpar, btnSkip, btnOn, rowEnd;
    Ref<CardDrawBoxController> cdbc;
    Ref<CardDrawButtonController> buttonSpar, buttonLove;
    Ref<Label> txt_freeOneTime, txtCard, txt_Cost, txt_spar;
    Ref<CommonCell> cellCard;
    std::vector<Ref<Button>> btnAgain; // the buttons to draw again, below a single card and below ten cards
    Ref<Rays> rays;
    Ref<Sparks> burst;
    Ref<List> listResult;
    std::vector<Ptr<CardDrawTenCellVo>> cards_;
    std::string untold_; // what the player got in a draw whose result isn't shown yet
    int32_t oneTimeSpar = 0, tenTimeSpar = 0, oneTimeLove = 0;
    ClickGuard guard_ { 1 };
    bool isSkipped_ = false;
};

/// A window that shows a drawn mount or costume on the main role. The argument is an award text.
class TipDrawInfoController : public UIViewController<std::string> {
private:
    void UpdateUI() override;

    Ref<HeroModel> modelHero;
    Ref<CommonCell> cell;
    Ref<Label> txt_title, txt_info, txt_skillInfo;
    Ref<Image> heroSkillIcon;
    Ref<Widget> objSkillPanel;
    Ref<TipProperty> tipProperty;
};
