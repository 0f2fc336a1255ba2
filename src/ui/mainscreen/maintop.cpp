#include "ui/mainscreen/maintop.h"

#include "core/above/notices.h"
#include "core/gameconfig.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/player/settings.h"
#include "data/texts/language.h"
#include "data/things/funcport.h"
#include "game/func.h"
#include "game/singleton.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/qualitydropdown.h"

#include <fmt/format.h>

DESCRIBE(MainTop, txt_lv, txt_name, txt_power, txt_vipLv, txt_exp, txtServerTime, img_exp, action, gold, spar, actionP, goldP, sparP,
    btn_FirstRecharge, img_Bg, lvLabs, tabSort, qulaityDropdown, UpServerTime, ClickAddAction, ClickAddGold, ClickSpar, ClickSortAll,
    ClickSortQuality, ClickSortLv)

namespace {

Ref<MainTop> running;
std::map<int32_t, int32_t> registered; // static, so that the next title bar shows the same currencies
const bool isFresh = OnFreshStart([] {
    running = nullptr;
    registered.clear();
});

/// A currency that a field of the title bar can show, and the action of the field's plus button.
struct Money {
    int32_t key; // the id of the item that represents it, or one of MainTop's own numbers
    std::string_view icon;
    double (*amount)(const User& user);
    void (*add)();
};

std::map<int32_t, std::function<void()>>& Sellers()
{
    static std::map<int32_t, std::function<void()>> sellers;
    return sellers;
}

/// Runs the action of the plus button beside this currency.
void Add(const Money& money)
{
    const auto seller = Sellers().find(money.key);
    seller == Sellers().end() ? money.add() : seller->second();
}

void Explain(int32_t text) { above::notices->Show({ .content = M::Language::DebugGet(text) }); }
void Nothing() { }

void ResetStars()
{
    if (UIViewManager::HasPanelActiv("HeroStarRefine"))
        MainController::CloseUI("HeroStarRefine");
    MainController::OpenUI("HeroStarReset");
}

void GoToArena()
{
    if (UIViewManager::FindPanel("Exchange"))
        MainController::CloseUIToView("Exchange", { .additional = true, .queued = true });
    MainController::OpenUI("Ladder");
}

/// The currencies that the two fields of the title bar can show. Each field shows the first one in its list that a screen has registered.
const Money left[] {
    { MainTop::GIFT, "gift", [](const User& user) -> double { return user.gift; }, Nothing },
    { 14, "food", [](const User& user) -> double { return user.food; }, [] { Explain(19083); } },
    { MainTop::REIKI, "reiki", [](const User& user) -> double { return user.reiki; }, Nothing },
    { MainTop::POINT, "point", [](const User& user) -> double { return user.point; }, Nothing },
    { 17, "soul", [](const User& user) -> double { return user.soul; }, ResetStars },
    { 1218, "1218", [](const User&) { return double(DataPort::item->CountInBag(1218)); }, Nothing },
    { 18, "chip", [](const User& user) -> double { return user.chip; }, Nothing },
    { 20, "rankingIcon", [](const User& user) -> double { return user.rankingIcon; }, [] { Explain(19068); } },
    { 13, "strength", [](const User& user) -> double { return user.strength; }, [] { Explain(19069); } },
};
const Money right[] {
    { 5, "badge", [](const User& user) -> double { return double(user.badge); }, GoToArena },
    { MainTop::CRISTAL, "spinel", [](const User& user) -> double { return user.cristal; }, Nothing },
    { MainTop::LOVE, "love", [](const User& user) -> double { return user.love; }, Nothing },
    { 6, "consCoin", [](const User& user) -> double { return user.consCoin; }, [] { Explain(19070); } },
    { 1219, "1219", [](const User&) { return double(DataPort::item->CountInBag(1219)); }, Nothing },
};

/// Returns the first currency in a list that an open screen has registered, or null.
template <size_t Count>
const Money* Registered(const Money (&list)[Count])
{
    const auto found = std::ranges::find_if(list, [](const Money& money) { return MainTop::GetMoneyTypeDic(money.key) > 0; });
    return found == std::end(list) ? nullptr : found;
}

}

Ref<MainTop> MainTop::instances() { return running; }

bool MainTop::OnAdd(int32_t key, std::function<void()> add) { return Sellers().emplace(key, std::move(add)).second; }

void MainTop::SetMoneyTypeDic(int32_t key, bool isAdd)
{
    int32_t& count = registered[key];
    count = std::max(0, count + (isAdd ? 1 : -1));
    if (running)
        running->upDataUI();
}

int32_t MainTop::GetMoneyTypeDic(int32_t key)
{
    const auto found = registered.find(key);
    return found == registered.end() ? 0 : found->second;
}

void MainTop::OnCreate()
{
    running = *this;
    txtServerTime->text = "";
    ShowSort();
    DataPort::user->onValueChanged.Add(*this, &MainTop::upDataUI);
    DataPort::pet->onUpdateUserFightPower.Add(*this, &MainTop::updatePower);
    upDataUI();
}

void MainTop::OnEnable()
{
    updatePower();
    UpServerTime();
    Repeat(1, 1, "UpServerTime");
}

// ---- Showing the player's data ----

void MainTop::upDataUI()
{
    const auto user = DataPort::user->GetUser();
    if (!user)
        return;
    updatePower();
    txt_lv->text = M::Language::DebugGet(340, { std::min(user->lv, GameConfig::PET_LV_MAX) }); // "Lv. {0}"
    txt_name->text = Escaped(user->name);
    txt_vipLv->text = M::Language::DebugGet(16) + std::to_string(user->vip); // "VIP "
    btn_FirstRecharge->Shown(!user->getFirst);
    ShowExp();
    ShowMoney();
}

void MainTop::ShowExp()
{
    const User& user = *DataPort::user->GetUser();
    const auto row = user.lv < GameConfig::PET_LV_MAX
        ? DBH().SelectFirstDB<Base_exp>("base_exp", "exp2>=? and lv=?", {}, { user.exp, user.lv + 1 })
        : nullptr;
    const float share = row && row->exp > 0 ? float(user.exp) / float(row->exp) : 1;
    img_exp->value = std::min(share, 1.f);
    txt_exp->text = share < 1 ? fmt::format("{}%", int(share * 100)) : M::Language::DebugGet(61); // "Highest level"
}

/// Shows the currencies on the main screen and in the title bar. There, the currencies that a screen needs replace stamina and gold.
void MainTop::ShowMoney()
{
    const User& user = *DataPort::user->GetUser();
    const auto icon = [](std::string_view name) { return DataPort::func->MoneyIcon(std::string(name)); };
    const std::string stamina = fmt::format("{}/{}", user.action, DataPort::BaseInit ? DataPort::BaseInit->actionMax : 0);
    const std::string coins = Func::NumAddUint(double(user.gold)), premium = Func::NumAddUint(double(user.spar));
    action->Show(icon("action"), stamina);
    gold->Show(icon("gold"), coins);
    spar->Show(icon("spar"), premium);
    sparP->Show(icon("spar"), premium);
    const Money* first = Registered(left);
    actionP->Show(icon(first ? first->icon : "action"), first ? Func::NumAddUint(first->amount(user)) : stamina);
    // The red dot says that there is free stamina: `actGet` has a number for each meal of the day, and 0 is one to eat now.
    action->dot = user.actGet.find('0') != std::string::npos;
    actionP->dot = !first && action->dot;
    const Money* second = Registered(right);
    goldP->Show(icon(second ? second->icon : "gold"), second ? Func::NumAddUint(second->amount(user)) : coins);
}

void MainTop::updatePower()
{
    const auto user = DataPort::user->GetUser();
    if (!user || !object->ActiveInScene())
        return;
    int32_t power = 0;
    Guard(this, "the player's power", [&] { power = User_pet::UserFightPower(); });
    txt_power->text = std::to_string(power > 0 ? power : user->fight); // the server's value is shown until the heroes are loaded
}

void MainTop::UpServerTime()
{
    if (!Singleton::isValue() || !txtServerTime->Shown())
        return;
    const int32_t now = Singleton::Instance()->curServerTime();
    if (now >= 100) // otherwise the clock isn't set yet
        txtServerTime->text
            = M::Language::DebugGet(481, { Func::dateFormat("h:m", now - Func::GetServerUnixTimestamp()) }); // "Server time {0}"
}

void MainTop::TopBgHandle(bool isShow) { img_Bg->Shown(isShow); }

// ---- Buttons for getting more money ----

void MainTop::ClickAddAction()
{
    if (const Money* money = Registered(left))
        return Add(*money);
    MainController::OpenUI("TipBuyAction");
}

void MainTop::ClickAddGold()
{
    if (const Money* money = Registered(right))
        return Add(*money);
    MainController::OpenUI("GoldPointing");
}

void MainTop::ClickSpar() { MainController::OpenUI("Charge"); }

// ---- Sorting of heroes ----

void MainTop::ShowSort()
{
    for (size_t i = 0; i < lvLabs.size(); ++i)
        lvLabs[i]->Shown(isLvSortUp == (i == 1));
}

/// Notifies the lists of heroes of how the player wants them sorted.
void MainTop::TellSort() { EvtSortClickAll(currHeroType, quality_, isLvSortUp); }

void MainTop::ClickSortAll(int32_t index)
{
    currHeroType = index;
    TellSort();
}

void MainTop::ClickSortQuality(int32_t quality)
{
    quality_ = quality;
    TellSort();
}

void MainTop::ClickSortLv()
{
    isLvSortUp = !isLvSortUp;
    ShowSort();
    TellSort();
}

void MainTop::SetDefaltSort()
{
    tabSort->Chosen(0);
    isLvSortUp = false;
    currHeroType = quality_ = -1;
    qulaityDropdown->ShowAll();
    ShowSort();
    TellSort(); // also sorts the list of a screen that is shown again
}
