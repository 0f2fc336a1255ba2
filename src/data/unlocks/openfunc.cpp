#include "data/unlocks/openfunc.h"

#include "core/above/notices.h"
#include "core/gameconfig.h"
#include "core/gamevo.h"
#include "core/theworld.h"
#include "data/activities/port.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/heroes/mainroleopenvo.h"
#include "data/missions/missionopenvo.h"
#include "data/missions/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/openshop.h"
#include "data/texts/language.h"
#include "data/unlocks/btnfunccelltype.h"
#include "game/func.h"
#include "net/replykeys.h"
#include "net/request.h"
#include "platform/ui/templates.h"

DESCRIBE(OpenFuncLock, txt_typeA, txt_typeB, icon)
DESCRIBE(OpenFunc, btnType, enterType)

namespace {

enum Locked { Greyed = 2, Hidden = 3 }; // values of Base_openFunc::beforState

CachedTable<Base_openFunc>& AllRules() { return Rows<Base_openFunc, "id">(); }

const bool registered = OnReplyKey("openfunc", [](const json::value& switches, auto&) { OpenFunc::SetServerOpenFunc(switches); });

using Conditions = std::map<int32_t, std::function<bool()>>;
Conditions& AllConditions()
{
    static Conditions conditions;
    return conditions;
}

using Functions = std::map<std::string, std::function<int32_t(const Any&)>>;
/// For screens whose name isn't enough to find their feature: returns functions that find the feature's number from the screen's argument.
const Functions& AllFunctions()
{
    static const Functions functions = [] {
        Functions made;
        // The constants with Chinese names are the types of features (BtnFuncCellType).
        for (const auto& [view, type] : std::initializer_list<std::pair<const char*, int32_t>> { { "DressUp", z主角时装 },
                 { "HeroStar", j将星 }, { "GoldPointing", d点金手 }, { "RideDressUpV2", z坐骑 }, { "Activity", x新服 },
                 { "TipFlowerRanking", h好友 }, { "Charge", c充值 } })
            made[view] = [type](const Any&) { return type; };
        made["Mission"] = [](const Any& data) {
            const auto wish = data.Record<MissionOpenVO>();
            const std::string* page = wish ? &wish->openType : data.Value<std::string>();
            return !page ? r任务 : *page == "missionDaily" ? r日常任务 : *page == "missionAchieve" ? c成就任务 : r任务;
        };
        made["ChouCard"] = [](const Any& data) {
            const int32_t* kind = data.Value<int32_t>();
            // In the screen for draws, page 5 has the draw of star parts, and page 4 that of equipment.
            return !kind ? z召唤 : *kind == 5 ? c抽将星 : *kind == 4 ? c抽装备 : z召唤;
        };
        made["Exchange"] = [](const Any& data) {
            const auto shop = data.Record<ExchangeOpenVO>();
            const std::string tab = shop ? shop->typeOpen : "";
            return tab == "ladder" ? j竞技商店 : tab == "guild" ? g公会商店 : tab == "ranking" ? p排位赛商店 : s商店;
        };
        made["HeroUpgradeMainRole"] = [](const Any& data) {
            const auto* page = data.Value<MainRoleOpenType>();
            return !page ? z主角 : *page == MainRoleOpenType::EQUIP ? z主角装备 : *page == MainRoleOpenType::SKILL ? z主角技能 : z主角;
        };
        return made;
    }();
    return functions;
}

/// Events for new players run for some days after the account was created.
const bool knownNewServer = OpenFunc::OnlyIf(x新服, [] {
    const Port_Activity& activity = *DataPort::activity;
    return activity.newActivDays >= DataPort::user->data->CreateDay()
        && std::ranges::any_of(activity.baseActivList, [](const auto& each) { return !each->IsEnd(); });
});

/// Returns whether the feature's additional condition is fulfilled, if it has one (see OnlyIf).
bool IsOffered(int32_t btnType)
{
    const auto condition = AllConditions().find(btnType);
    return condition == AllConditions().end() || condition->second();
}

/// Returns whether the player's level or VIP level is high enough.
bool IsReached(const Base_openFunc& rule)
{
    const User& user = *DataPort::user->data;
    return user.lv >= rule.lv || (rule.vipLv != 0 && user.vip >= rule.vipLv);
}

/// Returns whether the condition in the table is fulfilled. Additional conditions (see OnlyIf) aren't checked.
bool Allows(const Base_openFunc& rule, bool isOpenTip)
{
    return rule.openType == Base_openFunc::ByLevel ? IsReached(rule) : DataPort::user->IsMissionOpenFun(rule.openType, rule.mid, isOpenTip);
}

void TellLevel(const Base_openFunc& rule) { above::notices->Say(M::Language::DebugGet(67, { int64_t(rule.lv) })); } // "Opens at level {0}."

bool Refuse(bool isOpenTip)
{
    if (isOpenTip)
        above::notices->Say(M::Language::DebugGet(9)); // "Not open yet."
    return false;
}

bool IsChargeOff(const std::string& viewName) { return (viewName == "FirstRecharge" || viewName == "Charge") && !GameConfig::canCharge(); }

/// Returns whether a screen isn't needed any more: the gift for the first recharge can be claimed only once.
bool IsOver(const std::string& viewName)
{
    return viewName == "ActivityFirstImpulse" && DataPort::user->data && DataPort::user->data->getFirst;
}

/// Returns whether the screen for the monthly sign-in is locked. It is open only while the server runs that activity.
bool IsSignInOff(const std::string& viewName)
{
    return viewName == "SignMthPanel" && !(DataPort::activity->inSignActivity && OpenFunc::IsOpen(y运营计划));
}

Ptr<Base_openFunc> RuleOf(const std::string& viewName)
{
    return AllRules().First([&](const Base_openFunc& rule) { return rule.viewName == viewName; });
}

}

bool OpenFunc::OnlyIf(int32_t btnType, std::function<bool()> condition)
{
    return AllConditions().emplace(btnType, std::move(condition)).second;
}

const std::vector<Ptr<Base_openFunc>>& OpenFunc::baseList() { return AllRules().All(); }

Ptr<Base_openFunc> OpenFunc::OpenDB(int32_t btnType)
{
    return AllRules().First([btnType](const Base_openFunc& rule) { return rule.typeID == btnType; });
}

bool OpenFunc::IsOpen(int32_t btnType, int32_t* lv, int32_t* vipLv)
{
    if (lv)
        *lv = 0;
    if (vipLv)
        *vipLv = 0;
    if (!DataPort::user || !DataPort::user->data)
        return false;
    if (const int32_t forced = Base_openFuncServer::isOpenServer(btnType); forced != -1) // -1: the server has no switch for it
        return forced == 1;
    if (!IsOffered(btnType))
        return false;
    const Ptr<Base_openFunc> rule = OpenDB(btnType);
    if (rule && lv)
        *lv = rule->lv;
    if (rule && vipLv)
        *vipLv = rule->vipLv;
    return !rule || Allows(*rule, /*isOpenTip=*/false);
}

bool OpenFunc::_LotteryDrawCardV2_Btn_Equip()
{
    const Ptr<Base_openFunc> rule = OpenDB(c抽将星);
    return rule && DataPort::user && DataPort::user->data && DataPort::user->data->lv >= rule->lv;
}

bool OpenFunc::IsOpen(const std::string& viewName, const Any& data, bool isOpenTip)
{
    if (IsOver(viewName))
        return false;
    if (IsChargeOff(viewName) || IsSignInOff(viewName))
        return Refuse(isOpenTip);
    const auto function = AllFunctions().find(viewName);
    const Ptr<Base_openFunc> rule = function == AllFunctions().end() ? RuleOf(viewName) : OpenDB(function->second(data));
    if (!rule)
        return function != AllFunctions().end() || exerciseOpen(viewName, isOpenTip);
    if (const int32_t forced = Base_openFuncServer::isOpenServer(rule->typeID); forced != -1) // -1: the server has no switch for it
        return forced == 1 || Refuse(isOpenTip);
    if (rule->openType != Base_openFunc::ByLevel)
        return Allows(*rule, isOpenTip);
    if (IsReached(*rule))
        return exerciseOpen(viewName, isOpenTip);
    if (isOpenTip)
        TellLevel(*rule);
    return false;
}

bool OpenFunc::exerciseOpen(const std::string& viewName, bool isOpenTip)
{
    static const std::string hall = "NetBattleEntrance";
    for (const Ptr<Base_exercise>& mode : Base_exercise::baseList()) {
        if (mode->jump.empty() || mode->jump != viewName)
            continue;
        if ((viewName != hall && !IsOpen(hall, {}, isOpenTip)) || !mode->isOpen(isOpenTip))
            return false;
    }
    return true;
}

void OpenFunc::OnStart()
{
    const auto rule
        = std::ranges::find_if(baseList(), [&](const auto& each) { return each->typeID == btnType && each->enterType == enterType; });
    if (rule == baseList().end())
        return;
    data_ = *rule;
    DataPort::user->onValueChanged.Add(*this, &OpenFunc::Refresh);
    if (DataPort::mission)
        DataPort::mission->onValueChanged.Add(*this, &OpenFunc::Refresh);
    Refresh();
}

/// Requests the notices, which the reply to the login doesn't contain, as soon as the player's level allows.
void OpenFunc::AskForNotices()
{
    if (DataPort::user->data && DataPort::user->data->lv >= data_->lv && !std::exchange(hasAsked_, true))
        Request("NoticeAct.initNoticeAct").Quietly().Send(*this, &OpenFunc::Refresh, [](OpenFunc& button) {
            button.hasAsked_ = false; // the next change sends the request again
        });
}

/// Unlocks, locks or hides the button. A decision of the server has priority over the player's progress.
void OpenFunc::Refresh()
{
    if (const int32_t forced = Base_openFuncServer::isOpenServer(btnType); forced != -1) {
        Unlock();
        object->Active(forced == 1);
        isSetting_ = forced == 0; // the server hides the button for now
        return;
    }
    const bool isOffered = IsOffered(btnType);
    if (isOffered && DataPort::user->data && Allows(*data_, /*isOpenTip=*/false))
        return Unlock();
    Lock();
    if (isOffered)
        return;
    object->Active(false);
    if (btnType == h活动公告)
        AskForNotices();
}

/// Hides or greys the button. If it stays visible, puts a lock on it that explains the condition.
void OpenFunc::Lock()
{
    isSetting_ = true;
    object->Active(data_->beforState != Hidden);
    if (data_->beforState == Hidden)
        return;
    Func::SetGrey(object, data_->beforState == Greyed);
    if (lock_)
        return;
    lock_ = templates.Make<OpenFuncLock>("openfunclock", *object->Find<Widget>());
    lock_->SetData(*data_);
    lock_->click.Add(*this, &OpenFunc::Explain);
}

void OpenFunc::Unlock()
{
    if (!std::exchange(isSetting_, false))
        return;
    object->Active(true);
    Func::SetGrey(object, /*grey=*/false);
    if (const auto lock = std::exchange(lock_, nullptr))
        lock->object->Destroy();
}

/// Tells the player when the feature will be unlocked.
void OpenFunc::Explain()
{
    if (data_->openType != Base_openFunc::ByLevel)
        DataPort::user->IsMissionOpenFun(data_->openType, data_->mid, /*isOpenTip=*/true);
    else
        TellLevel(*data_);
}

void OpenFuncLock::SetData(const Base_openFunc& rule)
{
    // `lockico` chooses between two texts on the lock (0 and 1); -1 hides it.
    icon->Shown(rule.lockico != -1);
    txt_typeA->Shown(rule.lockico == 0);
    txt_typeB->Shown(rule.lockico == 1);
    txt_typeA->text = M::Language::DebugGet(68, { int64_t(rule.lv) }); // "Lv. {0}"
    txt_typeB->text = M::Language::DebugGet(69, { int64_t(rule.lv) }); // "Opens at Lv. {0}"
}
