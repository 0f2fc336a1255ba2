#include "features/heroes/screens/panel/heropanel.h"

#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "features/heroes/screens/panel/accountbar.h"
#include "features/heroes/screens/panel/heroupexp.h"
#include "game/uiviewname.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/world.h"
#include "ui/common/heroes/headlist.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/notices/levelup.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/reddot.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(HeroPanelPage)
DESCRIBE(HeroPanel, heroModel, heads, account, tabs, btnPrevious, btnNext, pagePlace, awakeLock, flight, rankBack, txtName, txtFight,
    txtRank, quality, stars, imgHeroType, imgCareer, txtCareer, dots, pages, OnClickBtn, ClickAwakeLock, OnClickHeads, OnClickPrevious,
    OnClickNext, OnClickGetRoad, OnClickEvolution)

using M::Language;

namespace {

Ref<HeroPanel> running;

constexpr std::string_view powerPage = "HeroPagePower", awakePage = "HeroPageAwake";

}

Ref<HeroPanel> HeroPanel::Instance() { return running; }

void HeroPanel::OnCreate()
{
    UIViewController::OnCreate();
    running = *this;
    heads->SelectHeadEvent.Add(*this, &HeroPanel::OnSelect);
    heroModel->click.Add(*this, &HeroPanel::OnClickHero);
    heroModel->onLoadModelComplete.Add(*this, &HeroPanel::OnLoadModel);
}

/// Calls the callbacks that still wait for an effect, because the effects end with the panel.
void HeroPanel::OnAfterHide()
{
    CancelLater();
    while (!landings_.empty())
        Land(landings_.begin()->first);
}

/// Shows the hero. If the player has summoned it since, the player's own record is used. A tab that was chosen before the panel opened
/// stays chosen.
void HeroPanel::UpdateUI()
{
    if (const auto own = DataPort::pet->GetUserPetPID(data->pid); own && own->lv > 0)
        data = own;
    ShowHeads();
    UpdateExpEvent();
    ShowTab(IsLocked(tabs->Chosen()) ? 0 : tabs->Chosen());
}

/// If the panel opens without an argument, it shows the main role.
void HeroPanel::UpdateUINull()
{
    data = DataPort::pet->GetRoleMain();
    if (data)
        UpdateUI();
}

// ---- The choice of a hero ----

/// Lists the portraits of all summoned heroes, the main role first.
void HeroPanel::ShowHeads()
{
    PetPort::Heroes heroes;
    if (const auto role = DataPort::pet->GetRoleMain())
        heroes.push_back(role);
    for (const auto& card : DataPort::pet->GetPetSort(0, 0, /*lvUp=*/false, FormationType::Null)) { // all careers and types
        if (card->userPet && card->userPet->lv > 0)
            heroes.push_back(card->userPet);
    }
    heads->SetData(data, std::move(heroes));
}

/// Selects another hero, after the potions for the last one have been sent.
void HeroPanel::OnSelect(const Ptr<User_pet>& hero)
{
    const auto feeding = HeroUpExpController::Instance();
    if (!feeding)
        return Select(hero);
    feeding->HasLvUp(
        [self = Ref<HeroPanel>(*this), hero] {
            if (self)
                self->Select(hero);
        },
        /*isShowTeamLvUp=*/true);
}

void HeroPanel::Select(const Ptr<User_pet>& hero)
{
    data = hero;
    heads->SetCurrSelect(hero);
    ShowHeader();
    ShowTab(IsLocked(currIndex) ? 0 : currIndex);
}

void HeroPanel::OnClickHeads() { heads->OnClickShowOrClose(); }
void HeroPanel::OnClickPrevious() { heads->OnClick_L_R(/*isLeft=*/true); }
void HeroPanel::OnClickNext() { heads->OnClick_L_R(/*isLeft=*/false); }

/// Called after any change of the player's records, since many changes make a hero stronger, such as a new VIP level.
void HeroPanel::OnRecordsChanged()
{
    if (!data)
        return;
    const auto own = DataPort::pet->GetUserPetPID(data->pid);
    const auto hero = own && own->lv > 0 ? own : data;
    const bool hasJoined = data != hero || (!isHere_ && hero->lv > 0); // the hero has been summoned since it was shown
    data = hero;
    hasJoined ? ShowHeads() : heads->Refresh();
    ShowHeader();
    const bool isFeeding = pages.at(currIndex) == powerPage && hero->lv > 0 && !hero->IsRole(); // the page with the potions updates itself
    if (hasJoined || !isFeeding)
        OnClickBtn(currIndex);
}

// ---- The header with name, level and power ----

/// Shows the hero's figure, name, power and stars. Heroes that aren't summoned yet are grey.
void HeroPanel::ShowHeader()
{
    const auto row = data->BasePet();
    const auto grow = data->BGrow();
    isHere_ = data->lv > 0;
    heroModel->Data(data);
    heroModel->grey = data->lv == 0;
    txtName->text = data->upgrade > 0 ? fmt::format("{} +{}", row->name, data->upgrade) : row->name;
    txtFight->text = std::to_string(data->FightPower());
    txtFight->Parent()->Shown(data->lv > 0);
    txtRank->text = grow ? grow->rank : "";
    rankBack->tint = theme::Color::Read(fmt::format("q{}", grow ? grow->star_type : 0));
    rankBack->Shown(data->lv > 0);
    quality->Quality(data->IsRole() ? -1 : row->quality); // main heroes have none
    stars->Grow(data->grow);
    stars->Shown(data->lv > 0);
    imgHeroType->src = HeroPetCard::PictureOfType(row->heroType);
    imgCareer->src = fmt::format("skillcareer/{}", data->curCareer());
    txtCareer->text = Language::DebugGet(fmt::format("heroes/career{}", data->curCareer()));
    account->Shown(!data->IsRole());
    for (const auto& [button, isLeft] : { std::pair(btnPrevious, true), std::pair(btnNext, false) }) {
        button->grey = !heads->HasNext(isLeft);
        button->touch = heads->HasNext(isLeft) ? Touchable::On : Touchable::Off;
    }
    ShowAwake(data->lv);
    ShowDots();
}

/// Assigns the nodes of red dots for this hero's stars, skills, awakening and runes to the tabs.
void HeroPanel::ShowDots()
{
    constexpr const char* parts[] { "starUp", "skill", "awake", "property" };
    for (size_t i = 0; i < std::min(dots.size(), std::size(parts)); ++i)
        dots[i]->SetNodeName(fmt::format("root/hero/p_{}/{}", data->pid, parts[i]));
}

void HeroPanel::ShowLevel(int32_t lv, int32_t fight)
{
    txtFight->text = std::to_string(fight);
    txtFight->scale = glm::vec2(1.4f);
    world.tweens.To(*txtFight, &Widget::scale, glm::vec2(1), .4).With(Ease::BackOut);
    ShowAwake(lv);
}

/// Shows from which level on the hero's awakening is open, and locks its page until then.
void HeroPanel::ShowAwake(int32_t lv)
{
    shownLv_ = lv;
    const auto awake = data->SkillAwake();
    awakeLock->Shown(awake && lv < awake->needLv);
    if (awake)
        awakeLock->text = Language::DebugGet(1019, { int64_t(awake->needLv) }); // "Awakens at level {0}"
    const auto page = std::ranges::find(pages, awakePage) - pages.begin();
    if (page < std::ssize(tabs->Kids()))
        tabs->Kids()[page]->grey = !awake || lv < awake->needLv;
}

bool HeroPanel::IsLocked(int32_t index) const
{
    const auto awake = data->SkillAwake();
    return pages.at(index) == awakePage && (!awake || shownLv_ < awake->needLv);
}

/// Tells at which level the hero's awakening opens.
void HeroPanel::ClickAwakeLock()
{
    if (const auto awake = data->SkillAwake())
        TipPort::ViewSys(Language::DebugGet(1019, { int64_t(awake->needLv) })); // "Awakens at level {0}"
}

void HeroPanel::IsShowHideMode(bool isShown) { heroModel->scale = glm::vec2(isShown ? 1 : 0); }

/// Plays the greeting when another hero was loaded, but not when only its costume has changed.
void HeroPanel::OnLoadModel()
{
    if (std::exchange(greetedPid_, data->pid) != data->pid)
        Greet();
}

void HeroPanel::OnClickHero()
{
    constexpr double rest = 1.5; // seconds between two greetings
    if (world.clock.RealNow() - greeted_ >= rest)
        Greet();
}

void HeroPanel::Greet()
{
    if (!heroModel->person)
        return;
    greeted_ = world.clock.RealNow();
    heroModel->Play("greet");
    heroModel->person->PlayPetWinSound();
}

void HeroPanel::OnClickGetRoad() { TipPort::ViewData(fmt::format("pf_{}:1", data->pid)); } // the ways to get cards of the hero

void HeroPanel::OnClickEvolution() { MainController::OpenUI(UIViewName::HEROPETEVOLUTION, { .data = data }); }

// ---- Pages ----

void HeroPanel::ShowTab(int32_t index)
{
    if (index < 0 || index >= int32_t(pages.size()))
        return;
    if (!data)
        tabs->Chosen(index); // the panel is just opening, and will start with this tab
    else if (!IsLocked(index))
        tabs->OnSwitchTab(index);
}

/// Opens one of the hero's pages. A page is created when it is opened for the first time.
void HeroPanel::OnClickBtn(int32_t index)
{
    if (index < 0 || index >= int32_t(pages.size()) || !data)
        return;
    if (IsLocked(index)) {
        tabs->Chosen(currIndex);
        return ClickAwakeLock();
    }
    currIndex = index;
    Ref<HeroPanelPage>& page = made_[pages[index]];
    for (const auto& [name, each] : made_)
        if (each && name != pages[index]) // the current page isn't hidden, so that it keeps its state
            each->Shown(false);
    if (!page) {
        page = templates.Make<HeroPanelPage>(pages[index], *pagePlace);
        page->flies = [self = Ref<HeroPanel>(*this)](const json::object& reply, const Widget& from) {
            self->SetExpValue(reply, from, [] { Tip_TeamLvUp::CheckOldLvUp({}, /*isShowEff=*/true); });
        };
    }
    page->Shown(true);
    page->Data(data);
}

// ---- The experience of the player's account ----

int32_t HeroPanel::nowLv() const { return account->nowLv(); }

void HeroPanel::UpdateExpEvent()
{
    ShowHeader();
    ++answers_;
    account->UpdateExpEvent();
}

void HeroPanel::Shine() { templates.Make("RuneWornEffect", *heroModel); }

/// Shows an effect that flies from a widget to the bar with the account's experience, then calls `arrived`. For a main role there is no
/// effect.
void HeroPanel::Fly(const Widget& from, std::function<void()> arrived)
{
    if (data->IsRole())
        return arrived();
    const auto effect = templates.Make<Widget>("HeroExpFlight", *flight);
    const auto start = from.OnScreen().Middle() - flight->OnScreen().Middle();
    effect->shift = start;
    const auto way = account->OnScreen().Middle() - flight->OnScreen().Middle() - start;
    world.tweens.To(*effect, &Widget::shift, start + way, .6).With(Ease::QuadIn).Then(*this, [effect, arrived = std::move(arrived)] {
        effect->object->Destroy();
        arrived();
    });
}

// If a reply of the server comes before the effect arrives, the bar contains the experience already.
void HeroPanel::FlyExperience(const Widget& from, int32_t amount)
{
    Fly(from, [self = Ref<HeroPanel>(*this), amount, answers = answers_] {
        if (self->answers_ == answers)
            self->account->UpdateRoleExpFake(amount);
    });
}

void HeroPanel::FlyToAccount(const Widget& from, std::function<void()> then)
{
    const int32_t flight = ++flights_;
    landings_[flight] = std::move(then);
    Fly(from, [self = Ref<HeroPanel>(*this), flight] {
        self->account->UpdateRoleExp();
        self->Land(flight);
    });
}

/// Calls the callback of an effect that has arrived, or that is cut short because the panel closes.
void HeroPanel::Land(int32_t flight)
{
    const auto landed = landings_.extract(flight);
    if (landed && landed.mapped())
        landed.mapped()();
}

void HeroPanel::SetExpValue(const json::object& reply, const Widget& from, std::function<void()> then)
{
    const json::value* awards = reply.if_contains("addWards");
    const bool hasExperience = awards && std::ranges::any_of(ReadAwards(values::Text(*awards), "addWards"), [](const Award& each) {
        return each.code == "exp" && each.count > 0;
    });
    if (!hasExperience || data->IsRole())
        return then ? then() : void();
    FlyToAccount(from, std::move(then));
}
