#include "tipport.h"

#include "core/log.h"

void TipPort::ViewSys(const std::string& content, bool) { spdlog::info("ViewSys: {}", content); }
void TipPort::ViewDialog(const std::string& content) { spdlog::info("ViewDialog: {}", content); }
void TipPort::ViewDialog(TipDialogVo vo, Loaded) { spdlog::info("ViewDialog: {}", vo.content); }
void TipPort::ViewAnswer(const std::string& content, Action, Action, Action, Ref<GameObject>) { spdlog::info("ViewAnswer: {}", content); }
void TipPort::ViewAnswerVO(TipDialogVo vo) { spdlog::info("ViewAnswerVO: {}", vo.content); }
void TipPort::ViewAnswerGo(const std::string& content, const std::string&, Action, Action) { spdlog::info("ViewAnswerGo: {}", content); }
void TipPort::ViewDialogTop(const std::string& content) { spdlog::info("ViewDialogTop: {}", content); }
void TipPort::ViewDialogTop(TipDialogVo vo) { spdlog::info("ViewDialogTop: {}", vo.content); }
void TipPort::ViewRetry(const std::string& content, Action, const std::string&, bool) { spdlog::info("ViewRetry: {}", content); }
void TipPort::ViewSysErr(const std::string& content, Action) { spdlog::info("ViewSysErr: {}", content); }
void TipPort::ViewData(Any, Loaded) { spdlog::info("ViewData"); }
void TipPort::ViewItem(Any, Loaded) { spdlog::info("ViewItem"); }
void TipPort::ShowTipAll(Any) { spdlog::info("ShowTipAll"); }
void TipPort::ViewEquipOrProp(Any) { spdlog::info("ViewEquipOrProp"); }
void TipPort::ViewGetOrUse(Any) { spdlog::info("ViewGetOrUse"); }
void TipPort::ViewGetWayTo(Any) { spdlog::info("ViewGetWayTo"); }
void TipPort::ViewExplain(int32_t) { spdlog::info("ViewExplain"); }
void TipPort::ViewAwardList(const std::string&) { spdlog::info("ViewAwardList"); }
void TipPort::ViewTipUp(const std::string&) { spdlog::info("ViewTipUp"); }
void TipPort::ViewGoodTip(Any) { spdlog::info("ViewGoodTip"); }
void TipPort::ViewAwardsDrop(Any) { spdlog::info("ViewAwardsDrop"); }
void TipPort::ViewBriefShow(Any) { spdlog::info("ViewBriefShow"); }
void TipPort::ViewBriefHide() { spdlog::info("ViewBriefHide"); }
void TipPort::ViewTeamLvUp(int32_t) { spdlog::info("ViewTeamLvUp"); }
void TipPort::ViewOpenFunc(Any) { spdlog::info("ViewOpenFunc"); }
void TipPort::ViewPowerUp() { spdlog::info("ViewPowerUp"); }
void TipPort::ViewGoto(Any) { spdlog::info("ViewGoto"); }
void TipPort::ViewBuy(Any) { spdlog::info("ViewBuy"); }
void TipPort::ViewTipMenu(Any) { spdlog::info("ViewTipMenu"); }
void TipPort::ViewSocialTipMenu(Any) { spdlog::info("ViewSocialTipMenu"); }
void TipPort::ViewTipEquipCompare(Any) { spdlog::info("ViewTipEquipCompare"); }
void TipPort::ViewTipEquipComparePlayer(Any) { spdlog::info("ViewTipEquipComparePlayer"); }
void TipPort::ShowPreviewLook(Any, Action) { spdlog::info("ShowPreviewLook"); }
void TipPort::ViewUserInfo(Any) { spdlog::info("ViewUserInfo"); }
void TipPort::ViewUserInfoCity(Any) { spdlog::info("ViewUserInfoCity"); }
void TipPort::ViewUserInfoCity(const std::string&) { spdlog::info("ViewUserInfoCity"); }
void TipPort::ViewBlock() { spdlog::info("ViewBlock"); }
void TipPort::ViewUnblock() { spdlog::info("ViewUnblock"); }
void TipPort::ViewNoTouchShow() { spdlog::info("ViewNoTouchShow"); }
void TipPort::ViewNoTouchUnLock() { spdlog::info("ViewNoTouchUnLock"); }
