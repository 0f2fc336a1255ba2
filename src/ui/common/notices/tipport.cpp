#include "ui/common/notices/tipport.h"

#include "core/above/notices.h"
#include "core/languagecoverdata.h"
#include "core/log.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/equipment/equipcompare.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/tipbuyvo.h"
#include "data/unlocks/rows.h"
#include "game/uiviewname.h"
#include "net/socketcontroller.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "ui/common/awards/tipup.h"
#include "ui/common/dialogs/tipblock.h"
#include "ui/common/dialogs/tipdialog.h"
#include "ui/common/dialogs/tipopenfunc.h"
#include "ui/common/dialogs/tipwindows.h"
#include "ui/common/getway/tipgoto.h"
#include "ui/common/notices/levelup.h"
#include "ui/common/notices/tipsys.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewnotouch.h"

namespace {

/// What the layers below tell the player.
class TipNotices : public above::Notices {
public:
    void Say(const std::string& text) override { TipPort::ViewSys(text); }
    void Show(TipDialogVo dialog) override { TipPort::ViewDialog(std::move(dialog)); }
    bool IsAsked(const std::string& question) override { return QuestionWindow::IsAsked(UIViewName::TIP_DIALOG, question); }
    void ShowInFront(TipDialogVo dialog) override { TipPort::ViewDialogTop(std::move(dialog)); }
    void OfferRetry(const std::string& error, std::function<void()> retry) override { TipPort::ViewRetry(error, std::move(retry)); }
    void Withdraw(const std::string& error) override { TipPort::CloseRetry(error); }
    void Offer(Ptr<TipBuyVo> purchase) override { TipPort::ViewBuy(std::move(purchase)); }
    void Preview(Ptr<Base_openFunc> feature) override
    {
        TipPort::ViewOpenFunc(New<TipOpenFuncVO>(/*isOpen=*/false, std::vector { std::move(feature) }));
    }
    void ShowThing(Any thing) override { TipPort::ViewData(std::move(thing)); }
    void ShowAwards(const std::string& awards) override { TipPort::ViewAwardList(awards); }
    bool ShowAwardsIn(const json::object& reply) override { return TipPort::ShowAwards(reply); }
    void Announce(const std::string& news) override
    {
        TipGoto::Show(
            New<TipGotoData>(TipGotoData { .info = news, .closeTime = 5, .isShowBtn = false, .tipGotoType = TipGotoType::Flower999 }));
    }
    void TellLevel() override { Tip_TeamLvUp::CheckOldLvUp(); }

    void Block(Object& owner) override { TipPort::ViewBlock(owner); }
    void Unblock(Object& owner) override { TipPort::ViewUnblock(owner); }
};

const bool registered = DataPort::tip.Register() && above::notices.Provide<TipNotices>();

}

bool IsTipStanding(const std::string& viewName) { return UIViewManager::FindStanding(viewName) != nullptr; }

void OpenTip(const std::string& viewName, Any data, Ref<GameObject> parent, std::function<void(Ref<GameObject>)> loaded)
{
    if (!parent)
        return spdlog::info("no screen for {}", viewName); // battle servers have no screen
    parent = MainController::TopLayer(parent);
    const Ref<UIView> standing = UIViewManager::FindPanel(viewName);
    const bool isShown = IsTipStanding(viewName);
    UIViewSwitcher::LoadToState(parent, viewName, ViewState::Show, std::move(data), { .additional = true }, std::move(loaded));
    if (isShown)
        standing->stateTransform(ViewState::Show).callBeforeEnterState();
}

namespace {

/// Opens a tip in front of all screens.
void OpenOnTips(const std::string& viewName, Any data, TipPort::Loaded loaded = {})
{
    OpenTip(viewName, std::move(data), TipPort::tipCanvasTf(), std::move(loaded));
}

}

Ref<GameObject> TipPort::tipCanvasTf() { return UIController::CanvasFront(); }

// ---- Notices, questions and errors ----

void TipPort::ViewSys(const std::string& content, bool isWait) { TipSys::Say(content, isWait); }

void TipPort::ViewDialog(const std::string& content) { ViewDialog(TipDialogVo { .content = content }); }

void TipPort::ViewDialog(TipDialogVo vo, Loaded loaded)
{
    QuestionWindow::Ask(UIViewName::TIP_DIALOG, New<TipDialogVo>(std::move(vo)), tipCanvasTf(), std::move(loaded));
}

void TipPort::ViewAnswer(const std::string& content, Action onEnter, Action onCancel, Action onCancelEmpty, Ref<GameObject> cont)
{
    TipDialogVo vo { .content = content,
        .isAnswer = true,
        .onEnter = std::move(onEnter),
        .onCancel = std::move(onCancel),
        .onCancelEmpty = std::move(onCancelEmpty) };
    QuestionWindow::Ask(UIViewName::TIP_DIALOG, New<TipDialogVo>(std::move(vo)), cont ? cont : tipCanvasTf());
}

void TipPort::ViewAnswerVO(TipDialogVo vo) { ViewDialog(std::move(vo)); }

void TipPort::ViewAnswerGo(const std::string& content, const std::string& enterBtnName, Action onEnter, Action onCancel)
{
    TipDialogVo vo { .content = content, .isAnswer = true, .onEnter = std::move(onEnter), .onCancel = std::move(onCancel) };
    vo.enterBtnName = enterBtnName.empty() ? LanguageCoverData::GetCover(94) : enterBtnName; // "OK"
    ViewDialog(std::move(vo));
}

void TipPort::ViewDialogTop(const std::string& content) { ViewDialogTop(TipDialogVo { .content = content }); }
void TipPort::ViewDialogTop(TipDialogVo vo)
{
    QuestionWindow::Ask(UIViewName::TIP_DIALOGTOP, New<TipDialogVo>(std::move(vo)), TheWorld().Find("canvasTop"));
}

void TipPort::ViewRetry(const std::string& content, Action onEnter, const std::string& btnName, bool isAlwaysShow)
{
    TipDialogVo vo { .content = content,
        .isAnswer = true,
        .isHidCancel = true,
        .onEnter = std::move(onEnter),
        .isClickBackClose = false,
        .isAlwaysShow = isAlwaysShow };
    vo.enterBtnName = btnName.empty() ? LanguageCoverData::GetCover(115) : btnName; // "Connect again"
    ViewDialogTop(std::move(vo));
}

void TipPort::CloseRetry(const std::string& content) { QuestionWindow::Withdraw(UIViewName::TIP_DIALOGTOP, content); }

void TipPort::ViewSysErr(const std::string& content, Action onCancel)
{
    ViewDialogTop(TipDialogVo { .content = content, .onCancel = std::move(onCancel) });
}

// ---- Tips about things ----

void TipPort::ViewEquipOrProp(Any data) { ViewData(std::move(data)); }
void TipPort::ViewGetOrUse(Any data) { OpenOnTips(UIViewName::TIP_USEGET, std::move(data)); }
void TipPort::ViewExplain(int32_t eid) { OpenOnTips(UIViewName::TIP_EXPLAIN, eid); }

void TipPort::ViewGetWayTo(Any award)
{
    if (UIViewManager::HasPanelActiv(UIViewName::GETWAYTO))
        MainController::CloseUIToView(UIViewName::RAIDS);
    OpenOnTips(UIViewName::GETWAYTO, std::move(award));
}

// ---- Awards ----

bool TipPort::ShowAwards(const json::object& reply)
{
    const json::value* awards = reply.if_contains("show_awards");
    if (!awards)
        awards = reply.if_contains("addWards");
    if (!awards)
        return false;
    spdlog::info("获得奖励:{}", values::TextForm(*awards)); // "awards received"
    std::vector<std::string> things = values::Split(values::TextForm(*awards));
    // points of affection of townspeople, which aren't shown here
    std::erase_if(things, [](const std::string& thing) { return thing.starts_with("n_"); });
    if (!things.empty())
        ViewAwardList(values::Join(things));
    return true;
}

void TipPort::ViewAwardList(const std::string& award) { ViewTipUp(award); }
void TipPort::ViewTipUp(const std::string& award) { TipManage::SetData(award); }
void TipPort::ViewGoodTip(Any vo) { TipManage::SetData(std::move(vo)); }
// The functions for notices that play an animation are in tipnotices.cpp.

// ---- Windows of features ----

void TipPort::ViewGoto(Ptr<TipGotoData> vo)
{
    if (MainController::instance())
        TipGoto::Show(std::move(vo));
}

void TipPort::ViewBuy(Ptr<TipBuyVo> vo) { OpenOnTips(UIViewName::TIP_BUY, std::move(vo)); }
void TipPort::ViewTipMenu(Any vo) { OpenOnTips(UIViewName::TIP_MENU, std::move(vo)); }
void TipPort::ViewSocialTipMenu(Any vo) { OpenOnTips(UIViewName::SOCIALMENUTIP, std::move(vo)); }
void TipPort::ViewTipEquipCompare(Ptr<TipEquipCompareVo> vo) { OpenOnTips("TipEquipCompare", std::move(vo)); }
void TipPort::ViewTipEquipCompare(
    int32_t from, Ptr<User_equip> ue, Ptr<User_pet> up, std::function<void(Ptr<User_equip>, Ptr<User_pet>, int32_t)> OnAfterClose)
{
    ViewTipEquipCompare(New<TipEquipCompareVo>(from, std::move(ue), std::move(up), std::move(OnAfterClose)));
}
void TipPort::ViewTipEquipComparePlayer(Any vo) { OpenOnTips("TipEquipComparePlayer", std::move(vo)); }
void TipPort::ViewUserInfo(Any vo) { OpenOnTips(UIViewName::TIP_USERINFO, std::move(vo)); }
void TipPort::ViewUserInfoCity(Any vo) { OpenOnTips(UIViewName::TIP_USERINFOCITY, std::move(vo)); }

void TipPort::ViewUserInfoCity(const std::string& uid)
{
    const bool isNumber = !uid.empty() && std::ranges::all_of(uid, [](char digit) { return digit >= '0' && digit <= '9'; });
    if (!isNumber || (DataPort::user && DataPort::user->data && std::to_string(DataPort::user->data->uid) == uid))
        return;
    SocketController::api("PK.getPlayersData", { { "fid", uid } }, [](const json::object& reply) {
        if (const json::value* player = reply.if_contains("player"))
            MainController::OpenUI(UIViewName::TIP_USERINFOEDGE, { .parent = MainController::ContainerFrontTop(), .data = *player });
    });
}

// ---- Blocking all touches ----

void TipPort::ViewBlock(Ref<Object> owner) { Tip_Block::Show(tipCanvasTf(), owner); }
void TipPort::ViewUnblock(Ref<Object> owner) { Tip_Block::Hide(owner); }
void TipPort::ViewNoTouchShow() { UIViewNoTouch::OnShow(tipCanvasTf()); }
void TipPort::ViewNoTouchUnLock() { UIViewNoTouch::OnHide(); }
