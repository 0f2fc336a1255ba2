#include "openfunc.h"

#include "core/func.h"
#include "core/gameconfig.h"
#include "core/theworld.h"
#include "data/ports/activity.h"
#include "data/ports/cachedtable.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "data/tables/challenges.h"
#include "data/tables/language.h"
#include "data/tables/levels.h"
#include "features/missions/missionport.h"
#include "mainroleopenvo.h"
#include "platform/ui/templates.h"
#include "ui/common/tipport.h"

DESCRIBE(OpenFunc, btnType, enterType)
DESCRIBE(OpenFuncLock, typeA, typeB, txt_typeA, txt_typeB)

namespace {

using Conditions = std::map<int32_t, std::function<bool()>>;
using Screens = std::map<std::string, std::function<int32_t(const Any&)>, std::less<>>;

Conditions& ConditionsOfTypes()
{
    static Conditions conditions { { x新服, [] {
        const auto& activity = *DataPort::activity;
        const auto& all = activity.baseActivList.All();
        return activity.newActivDays >= DataPort::user->GetUser()->CreateDay()
            && std::ranges::any_of(all, [](const auto& each) { return !each->IsEnd(); });
    } } };
    return conditions;
}

/// What kind of screen a text or number asks for.
int32_t MissionType(const Any& data)
{
    const auto* page = data.Value<std::string>();
    return !page ? r任务 : *page == "missionDaily" ? r日常任务 : *page == "missionAchieve" ? c成就任务 : r任务;
}

int32_t MainRoleType(const Any& data)
{
    const auto* page = data.Value<MainRoleOpenType>();
    return !page ? z主角 : *page == MainRoleOpenType::EQUIP ? z主角装备 : *page == MainRoleOpenType::SKILL ? z主角技能 : z主角;
}

template <int32_t type>
int32_t Always(const Any&) { return type; }

Screens& TypesOfScreens()
{
    static Screens screens { { "DressUp", Always<z主角时装> }, { "HeroStar", Always<j将星> }, { "GoldPointing", Always<d点金手> },
        { "RideDressUpV2", Always<z坐骑> }, { "Activity", Always<x新服> }, { "TipFlowerRanking", Always<h好友> },
        { "Charge", Always<c充值> }, { "Exchange", Always<s商店> }, { "Mission", MissionType }, { "HeroUpgradeMainRole", MainRoleType },
        { "ChouCard", [](const Any& data) {
             const int32_t* kind = data.Value<int32_t>(); // the draw for friends, and the limited one
             return kind && *kind == 5 ? c抽将星 : kind && *kind == 4 ? c抽装备 : z召唤;
         } } };
    return screens;
}

void Tell(int32_t text) { TipPort::ViewSys(M::Language::DebugGet(text)); }
bool Refuse(bool isOpenTip, int32_t text)
{
    if (isOpenTip)
        Tell(text);
    return false;
}

bool HasVip(const Base_openFunc& rule, const User& user) { return rule.vipLv != 0 && user.vip >= rule.vipLv; }

bool IsMissionOpen(const Base_openFunc& rule, bool isOpenTip)
{
    return DataPort::user->IsMissionOpenFun(rule.openType, rule.mid, isOpenTip);
}

bool IsRuleMet(const Base_openFunc& rule)
{
    const User& user = *DataPort::user->GetUser();
    return rule.openType != 1 ? IsMissionOpen(rule, false) : user.lv >= rule.lv || HasVip(rule, user);
}

CachedTable<Base_openFunc>& Rules()
{
    static CachedTable<Base_openFunc> rules { "base_openfunc", "id" };
    return rules;
}

const bool known = OnFreshStart([] { Rules().Clear(); });

template <class Test>
Ptr<Base_openFunc> FirstRule(Test&& test)
{
    const auto& rules = OpenFunc::baseList();
    const auto found = std::ranges::find_if(rules, [&](const auto& rule) { return test(*rule); });
    return found == rules.end() ? nullptr : *found;
}

}

bool OpenFunc::OnCondition(int32_t btnType, std::function<bool()> isMet) { return ConditionsOfTypes().emplace(btnType, std::move(isMet)).second; }

bool OpenFunc::OnScreen(std::string_view viewName, std::function<int32_t(const Any&)> typeOf)
{
    TypesOfScreens()[std::string(viewName)] = std::move(typeOf);
    return true;
}

const std::vector<Ptr<Base_openFunc>>& OpenFunc::baseList() { return Rules().All(); }

Ptr<Base_openFunc> OpenFunc::OpenDB(int32_t btnType)
{
    return FirstRule([&](const Base_openFunc& rule) { return rule.typeID == btnType; });
}

// ---- By function ----

bool OpenFunc::IsOpen(int32_t btnType)
{
    int32_t lv = 0, lvVip = 0;
    return IsOpen(btnType, lv, lvVip);
}

bool OpenFunc::IsOpen(int32_t btnType, int32_t& lv, int32_t& lvVip)
{
    lv = lvVip = 0;
    bool isOpen = false;
    if (!DataPort::user->GetUser())
        return false;
    Guard(nullptr, "whether a function is open", [&] {
        if (const int32_t forced = Base_openFuncServer::isOpenServer(btnType); forced >= 0) {
            isOpen = forced == 1;
            return;
        }
        const auto condition = ConditionsOfTypes().find(btnType);
        if (condition != ConditionsOfTypes().end() && !condition->second())
            return;
        const auto rule = OpenDB(btnType);
        lv = rule ? rule->lv : 0;
        lvVip = rule ? rule->vipLv : 0;
        isOpen = !rule || IsRuleMet(*rule);
    });
    return isOpen;
}

bool OpenFunc::_LotteryDrawCardV2_Btn_Equip()
{
    const auto rule = OpenDB(c抽将星);
    return rule && DataPort::user->GetUser()->lv >= rule->lv;
}

// ---- By screen ----

bool OpenFunc::IsOpen(const std::string& viewName, const Any& data, bool isOpenTip)
{
    if ((viewName == "FirstRecharge" || viewName == "Charge") && !GameConfig::canCharge())
        return Refuse(isOpenTip, 9);
    const auto user = DataPort::user->GetUser();
    if (!user)
        return true; // before the login there is nothing to unlock
    if (viewName == "ActivityFirstImpulse" && user->getFirst)
        return false;
    if (viewName == "SignMthPanel" && !(DataPort::activity->inSignActivity && IsOpen(y运营计划)))
        return Refuse(isOpenTip, 9);
    const auto type = TypesOfScreens().find(viewName);
    const bool hasType = type != TypesOfScreens().end();
    const auto rule = hasType ? OpenDB(type->second(data))
                              : FirstRule([&](const Base_openFunc& each) { return each.viewName == viewName; });
    if (!rule)
        return hasType || exerciseOpen(viewName, isOpenTip);
    if (const int32_t forced = Base_openFuncServer::isOpenServer(rule->typeID); forced >= 0)
        return forced == 1 || Refuse(isOpenTip, 9);
    if (rule->openType != 1)
        return IsMissionOpen(*rule, isOpenTip);
    if (isOpenTip && user->lv < rule->lv)
        TipPort::ViewSys(M::Language::DebugGet(67, { rule->lv }));
    else if (!exerciseOpen(viewName, isOpenTip))
        return false;
    return user->lv >= rule->lv || HasVip(*rule, *user);
}

bool OpenFunc::exerciseOpen(const std::string& viewName, bool isOpenTip)
{
    return std::ranges::all_of(Base_exercise::baseList(), [&](const Ptr<Base_exercise>& mode) {
        if (mode->jump.empty() || mode->jump != viewName)
            return true;
        return (viewName == "NetBattleEntrance" || IsOpen("NetBattleEntrance")) && IsExerciseOpen(*mode, isOpenTip);
    });
}

bool OpenFunc::IsExerciseOpen(const Base_exercise& mode, bool isOpenTip)
{
    const auto rule = FirstRule([&](const Base_openFunc& each) { return !each.viewName.empty() && each.viewName == mode.jump; });
    if (rule && rule->beforState == 2 && !IsOpen(rule->typeID)) {
        if (rule->openType != 1)
            return IsMissionOpen(*rule, isOpenTip);
        if (isOpenTip)
            TipPort::ViewSys(M::Language::DebugGet(67, { rule->lv }));
        return false;
    }
    return (!mode.jump.empty() && mode.isOpenTime() && mode.isOpenWeek()) || Refuse(isOpenTip, 397);
}

// ---- On a button ----

void OpenFunc::setBtnType(int32_t type, BtnFuncIcoType enter)
{
    btnType = type;
    enterType = enter;
}

bool OpenFunc::isOpen()
{
    if (_isOpen < 0)
        _isOpen = IsOpen(btnType);
    return _isOpen == 1;
}

void OpenFunc::OnStart()
{
    data = FirstRule([&](const Base_openFunc& rule) { return rule.typeID == btnType && rule.enterType == int32_t(enterType); });
    if (!data)
        return ToEnabled();
    DataPort::user->onValueChanged.Add(*this, &OpenFunc::change);
    DataPort::mission->onValueChanged.Add(*this, &OpenFunc::change);
    change();
}

void OpenFunc::OnDestroy()
{
    if (cover_)
        cover_->object->Destroy();
}

/// The button follows what the player has reached, and the server's switches.
void OpenFunc::change()
{
    const int32_t forced = Base_openFuncServer::isOpenServer(btnType);
    const auto condition = ConditionsOfTypes().find(btnType);
    const bool isOffered = condition == ConditionsOfTypes().end() || condition->second();
    if (forced == 0 || (forced < 0 && !isOffered))
        return object->Active(false);
    if (forced == 1)
        object->Active(true);
    if (forced == 1 || IsRuleMet(*data))
        Unlock();
    else
        Lock();
}

void OpenFunc::Lock()
{
    isSetting = true;
    if (data->beforState == 3)
        return object->Active(false);
    Func::SetGrey(object, data->beforState == 2);
    if (cover_)
        return;
    const auto cover = templates.Make<OpenFuncLock>("openfunclock", *this);
    cover->setData(*data);
    cover->click.Add(*this, &OpenFunc::Press);
    cover_ = cover;
}

void OpenFunc::Unlock()
{
    if (std::exchange(isSetting, false)) {
        object->Active(true);
        Func::SetGrey(object, false);
    }
    if (cover_)
        cover_->object->Destroy();
    cover_ = nullptr;
    ToEnabled();
}

/// Missions may still change something, but no longer the player's level.
void OpenFunc::ToEnabled()
{
    Enabled(false);
    if (data)
        DataPort::user->onValueChanged.Remove(*this, &OpenFunc::change);
}

void OpenFunc::Press()
{
    if (data->openType != 1)
        IsMissionOpen(*data, true);
    else
        TipPort::ViewSys(M::Language::DebugGet(67, { data->lv }));
}

void OpenFuncLock::setData(const Base_openFunc& row)
{
    typeA->Shown(row.lockico == 0);
    typeB->Shown(row.lockico == 1);
    txt_typeA->text = M::Language::DebugGet(68, { row.lv });
    txt_typeB->text = M::Language::DebugGet(69, { row.lv });
}
