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
    int32_t index = 0;
};

/// Shows what can be won, one thing after the other.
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

/// One thing that was drawn. If the player had it already, it has become something else.
struct CardDrawTenCellVo {
    std::string awards, sameAward; // what the player gets, and what was drawn if that is another thing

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

/// The draw of the collection, for pearls or for the friendship of others.
class CardDrawController : public UIViewController<> {
private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnDisable() override;
    void SetFreeText();
    void OnClickBtnSpar(int32_t value) { Draw(true, value == 1); }
    void OnClickBtnFriend(int32_t value) { Draw(false, value == 1); }
    void Draw(bool isSpar, bool isTen);
    void OnDrawn(const json::object& reply);
    /// The cards one by one, then those that became something else, then all together.
    Routine Reveal(std::vector<Ptr<CardDrawTenCellVo>> cards);
    Routine SellOff(Ptr<CardDrawTenCellVo> card);
    void ShowResult(std::vector<Ptr<CardDrawTenCellVo>> cards);
    void OnClickSkip() { isSkipped_ = true; }
    /// From the cards to the results, and from there back to the draw.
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
    std::vector<Ref<Button>> btnAgain; // below a single card, and below ten
    Ref<Rays> rays;
    Ref<Sparks> burst;
    Ref<List> listResult;
    std::vector<Ptr<CardDrawTenCellVo>> cards_;
    int32_t oneTimeSpar = 0, tenTimeSpar = 0, oneTimeLove = 0;
    ClickGuard guard_ { 1 };
    bool isSkipped_ = false;
};

/// Shows a mount or a costume that was drawn, on the main role. It opens with the award text.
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
