#include "features/heroes/screens/panel/heroupexp.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "core/gameconfig.h"
#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/shop/marketport.h"
#include "data/shop/rows.h"
#include "data/shop/tipbuyvo.h"
#include "data/texts/language.h"
#include "features/heroes/screens/panel/heropanel.h"
#include "net/playernews.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/world.h"
#include "ui/common/notices/levelup.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/common/widgets/expbar.h"
#include "ui/framework/main/maintopbtn.h"

#include <fmt/format.h>

DESCRIBE(HeroUpExpBottle, cell, objAdd)
DESCRIBE(HeroUpExpController, expProg, propertyInfo, txtTipExp, btnOneKey, potions, expBottles, OneKeyLvUp)

using M::Language;

namespace {

// Times in seconds: until a held button gives the first potion, between two potions, after a new level, and until the potions are sent to
// the server.
constexpr double firstAfter = .35, pace = .05, restAfterLevel = .5, savedAfter = 2;

Ref<HeroUpExpController> running;
/// If the player leaves the screen, potions that weren't sent yet are sent first.
const bool registered = MainTopBtn::OnLeaving([](MainTopBtn::Way, std::function<void()> goOn) {
    if (!running || !running->Shown() || !running->HasPending())
        return false;
    running->HasLvUp(std::move(goOn), /*isShowTeamLvUp=*/true);
    return true;
});

/// Returns the experience that a hero gets from a potion.
int32_t ExperienceOf(int32_t item)
{
    const auto row = DataPort::item->ListBaseItem.Find(item);
    return row ? values::IntIn(row->propertyData(), "pexp") : 0;
}

Ptr<Base_exp> LevelRow(int32_t lv)
{
    return DataPort::pet->ListBaseExp.First([lv](const Base_exp& row) { return row.lv == lv; });
}

/// Returns the level for a total amount of experience, and the totals at which it begins and ends.
ExpBar::Level LevelOf(int64_t total)
{
    const auto next
        = DataPort::pet->ListBaseExp.First([total](const Base_exp& row) { return total < row.pexp2 && row.lv <= GameConfig::PET_LV_MAX; });
    return next ? ExpBar::Level { next->lv - 1, next->pexp2 - next->pexp, next->pexp2 }
                : ExpBar::Level { GameConfig::PET_LV_MAX, total, total };
}

}

// ---- A kind of potion ----

void HeroUpExpBottle::Show(int32_t id, int32_t left)
{
    item = id;
    count = left;
    objAdd->Shown(left <= 0);
    cell->Data(New<CommonCellData>(fmt::format("i_{}:{}", id, std::max(0, left))));
    cell->setGrey(left <= 0);
}

void HeroUpExpBottle::OnDown(const Touch&)
{
    wasEmpty_ = count <= 0;
    if (!wasEmpty_)
        running->Press(*this);
}

void HeroUpExpBottle::OnUp(const Touch&) { running->Release(*this); }

void HeroUpExpBottle::OnClick(const Touch&)
{
    if (wasEmpty_)
        running->OnOpenGetWay(*this);
}

// ---- Giving potions ----

Ref<HeroUpExpController> HeroUpExpController::Instance() { return running; }

void HeroUpExpController::OnCreate()
{
    running = *this;
    DataPort::item->OnItemValueChange.Add(*this, &HeroUpExpController::OnBagChanged);
    world.Get<PlayerNews>().changed.Add(*this, &HeroUpExpController::OnRecordsChanged);
    expProg->levelOf = LevelOf;
    expProg->levelUp.Add(*this, &HeroUpExpController::OnLevel);
}

void HeroUpExpController::SetData(Ptr<User_pet> hero)
{
    data = std::move(hero);
    fed_ = data->Copy();
    btnOneKey->grey = data->lv == 0;
    for (const Ref<Widget>& part : { Ref<Widget>(btnOneKey), potions })
        part->Shown(data->lv < GameConfig::PET_LV_MAX);
    expProg->Show(Total());
    propertyInfo->Show(data->Property());
    ShowGain(data->lv);
    ShowBottles();
}

/// Updates the page from the player's records, unless they don't contain the latest potions yet.
void HeroUpExpController::OnRecordsChanged()
{
    if (!data || !Shown() || !used_.empty() || isSending_)
        return;
    const auto own = DataPort::pet->GetUserPetPID(data->pid);
    SetData(own && own->lv > 0 ? own : data);
}

/// Returns how many potions of a kind are left, without those that the hero has got on this page.
int32_t HeroUpExpController::Left(int32_t item) const
{
    const auto count = [item](const std::map<int32_t, int32_t>& list) { return list.contains(item) ? list.at(item) : 0; };
    return DataPort::item->CountInBag(item) - count(used_) - count(sent_);
}

void HeroUpExpController::ShowBottles()
{
    for (size_t i = 0; i < std::min(expBottles.size(), BaseIDSet::ITEM_EXP_BOTTLE.size()); ++i)
        expBottles[i]->Show(BaseIDSet::ITEM_EXP_BOTTLE[i], Left(BaseIDSet::ITEM_EXP_BOTTLE[i]));
}

int64_t HeroUpExpController::Total() const { return PetPort::GetAchieveLvExp(fed_->lv, /*isRole=*/false) + fed_->exp; }
int32_t HeroUpExpController::GetCurLv() const { return LevelOf(Total()).lv; }
int32_t HeroUpExpController::Highest() { return HeroPanel::Instance() ? HeroPanel::Instance()->nowLv() : DataPort::user->Lv(); }

/// Gives the hero a potion on this page. The server is told a little later, about several potions at once.
bool HeroUpExpController::Feed(HeroUpExpBottle& bottle)
{
    if (data->lv == 0 || bottle.count <= 0)
        return false;
    if (GetCurLv() >= Highest()) {
        TipPort::ViewSys(Language::DebugGet(1016), /*isWait=*/true); // "A hero can't outgrow you. Raise your own level first."
        return false;
    }
    ++used_[bottle.item];
    const int64_t most
        = PetPort::GetAchieveLvExp(Highest() + 1, /*isRole=*/false) - 1; // experience beyond the highest possible level is lost
    fed_->exp += static_cast<int32_t>(std::min<int64_t>(ExperienceOf(bottle.item), most - Total()));
    bottle.Show(bottle.item, bottle.count - 1);
    clicked_ = bottle;
    expProg->RunTo(Total());
    return true;
}

void HeroUpExpController::Press(HeroUpExpBottle& bottle)
{
    held_ = bottle;
    isHeld_ = hasRisen_ = false;
    next_ = world.clock.Now() + firstAfter;
    Teach::StepNext("AddEXP");
}

void HeroUpExpController::Release(HeroUpExpBottle& bottle)
{
    if (held_ != Ref<HeroUpExpBottle>(bottle))
        return;
    held_ = nullptr;
    if (!isHeld_ && Feed(bottle))
        world.Get<audio::Mixer>().Play("HeroExping");
    WeakTip::onClickBtnNext(bottle.object, "ExpWater"); // an event that tutorials may wait for
}

/// Gives potions while a button is held, and sends them to the server when the player pauses.
void HeroUpExpController::OnFrame()
{
    const double now = world.clock.Now();
    if (held_ || expProg->IsRunning())
        saveAt_ = now + savedAfter;
    if (held_ && now >= next_)
        FeedOn();
    else if (!used_.empty() && !isSending_ && now >= saveAt_)
        Send(); // sent soon, because potions would be lost if the game was closed before
}

/// Gives potions as long as the button is held, with a short pause after each new level.
void HeroUpExpController::FeedOn()
{
    isHeld_ = true;
    const bool rests = std::exchange(hasRisen_, false);
    next_ = world.clock.Now() + (rests ? restAfterLevel : pace);
    if (rests)
        return;
    if (Feed(*held_))
        world.Get<audio::Mixer>().Play("HeroExping");
    else
        next_ = std::numeric_limits<double>::infinity(); // no more potions until the button is released
}

/// Gives potions until the hero has reached the next level, the weakest potions first.
void HeroUpExpController::OneKeyLvUp()
{
    if (data->lv == 0)
        return TipPort::ViewSys(Language::DebugGet(1010)); // "Summon this hero first."
    if (GetCurLv() >= Highest())
        return TipPort::ViewSys(Language::DebugGet(1016), /*isWait=*/true); // "A hero can't outgrow you. Raise your own level first."
    if (expProg->IsRunning())
        return;
    if (std::ranges::none_of(expBottles, [](const auto& bottle) { return bottle->count > 0; }))
        return TipPort::ViewSys(Language::DebugGet(348)); // "Not enough materials."
    const int32_t before = GetCurLv();
    for (const auto& bottle : expBottles) {
        while (bottle->count > 0 && GetCurLv() == before) {
            if (!Feed(*bottle))
                return;
        }
    }
    clicked_ = btnOneKey;
}

// ---- Showing new levels ----

/// Shows the effects of a new level, when the bar of experience has reached it.
void HeroUpExpController::OnLevel(int32_t lv)
{
    hasRisen_ = true;
    world.Get<audio::Mixer>().Play("HeroExpUp");
    if (levelEffect_)
        levelEffect_->object->Destroy(); // removes the effect of the previous level, if the hero gains several levels quickly
    levelEffect_ = templates.Make<Widget>("HeroLevelEffect", *expProg);
    const auto risen = data->Copy();
    risen->lv = lv;
    propertyInfo->Show(risen->Property());
    ShowGain(lv);
    const auto panel = HeroPanel::Instance();
    if (!panel)
        return;
    panel->ShowLevel(lv, risen->FightPowerNow());
    const auto left = LevelRow(lv - 1);
    if (left && left->addExp > 0 && clicked_)
        panel->FlyExperience(*clicked_, left->addExp);
}

/// Shows the experience that the account gets for the hero's next level, unless the account has the highest level.
void HeroUpExpController::ShowGain(int32_t lv)
{
    const auto& user = DataPort::user->data;
    const bool canRise = lv < GameConfig::PET_LV_MAX && user && user->lv < GameConfig::PET_LV_MAX;
    const auto row = canRise ? LevelRow(lv) : nullptr;
    txtTipExp->text = row && row->addExp > 0 ? Language::DebugGet(1009, { int64_t(row->addExp) }) : ""; // "The next level gives your…"
}

// ---- Requests ----

std::pair<std::string, std::string> HeroUpExpController::LvUpItemIdStr()
{
    std::vector<std::string> ids, counts;
    for (const auto& [item, count] : used_) {
        ids.push_back(std::to_string(item));
        counts.push_back(std::to_string(count));
        sent_[item] += count;
    }
    used_.clear();
    return { values::Join(ids), values::Join(counts) };
}

void HeroUpExpController::HasLvUp(std::function<void()> then, bool isShowTeamLvUp)
{
    if (!HasPending())
        return then ? then() : void();
    if (then)
        waiting_.push_back(std::move(then));
    isShowTeamLvUp_ = isShowTeamLvUp;
    isLeaving_ = true;
    if (!isSending_)
        used_.empty() ? GoOn() : Send();
}

/// Sends the potions that the hero has got on this page.
void HeroUpExpController::Send()
{
    const auto [ids, counts] = LvUpItemIdStr();
    isSending_ = true;
    Request request("Pet.UpPetLv", { { "id", data->id }, { "iid", ids }, { "num", counts } });
    if (isLeaving_)
        request.Repeatedly(); // the player has pressed something else, such as the next hero, and may do that again before the reply
    else
        request.Quietly(); // without a loading screen, which would interrupt a player who gives more potions
    request.Finishes().Send(*this, &HeroUpExpController::Answered, &HeroUpExpController::Refused);
}

/// Called when the server has accepted the potions.
void HeroUpExpController::Answered()
{
    isSending_ = false;
    isSaved_ = true;
    sent_.clear();
    if (!used_.empty()) { // the player has given more potions since the request
        if (IsOpen())
            ShowBottles();
        return isLeaving_ ? Send() : void();
    }
    if (IsOpen())
        SetData(data); // the page may show values from before this reply
    if (const auto panel = HeroPanel::Instance())
        panel->UpdateExpEvent();
    if (isLeaving_)
        GoOn();
}

/// Shows new levels of the player's account, which was delayed so as not to interrupt the player, and then calls the waiting callbacks.
void HeroUpExpController::GoOn()
{
    isSaved_ = isLeaving_ = false;
    const auto goOn = [waiting = std::exchange(waiting_, {})] {
        for (const auto& each : waiting)
            each();
    };
    // If the player has a new level, its notice opens and calls the callbacks at the end. Otherwise they are called now.
    if (!Tip_TeamLvUp::CheckOldLvUp(isShowTeamLvUp_ ? goOn : std::function<void()>(), isShowTeamLvUp_) || !isShowTeamLvUp_)
        goOn();
    Teach::StepNext(-1); // continues a waiting tutorial
}

/// If the server refuses the potions, the stored numbers are shown again.
void HeroUpExpController::Refused()
{
    isSending_ = isLeaving_ = false;
    sent_.clear();
    used_.clear();
    if (IsOpen())
        SetData(data);
    if (const auto panel = HeroPanel::Instance())
        panel->UpdateExpEvent();
    for (const auto& each : std::exchange(waiting_, {}))
        each();
}

void HeroUpExpController::OnDisable()
{
    held_ = nullptr;
    if (data)
        HasLvUp({}, /*isShowTeamLvUp=*/true); // sends the remaining potions when the page is hidden
}

// ---- More potions ----

void HeroUpExpController::OnOpenGetWay(const HeroUpExpBottle& bottle)
{
    if (expProg->IsRunning())
        return;
    const auto row = DataPort::item->ListBaseItem.Find(bottle.item);
    const auto shop = DataPort::exchange->GetBuyAwardID(fmt::format("i_{}", bottle.item));
    if (shop && DataPort::user->Lv() < shop->buylv)
        return TipPort::ViewSys(Language::DebugGet(1077, { int64_t(shop->buylv) })); // "This can be bought from level {0}."
    HasLvUp(
        [row, shop] {
            if (!shop)
                return TipPort::ViewData(row);
            const auto offer = New<TipBuyVo>();
            offer->name = row->name;
            offer->info = row->info;
            offer->moneyType = shop->payType;
            offer->originData = row;
            offer->baseId = shop->id;
            offer->price = float(shop->price);
            TipPort::ViewBuy(offer);
        },
        /*isShowTeamLvUp=*/true);
}
