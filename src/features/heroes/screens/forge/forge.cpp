#include "features/heroes/screens/forge/forge.h"

#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "features/heroes/model/fusion.h"
#include "features/heroes/screens/forge/onekey.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/values/convert.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(ForgeCell, icon, txt_number, img_select)
DESCRIBE(Forge, cards, targets, slots, qualities, ordinary, quick, fire, objCount, txt_number, txt_day_max, txt_forgemax_number, txt_count,
    txtTarget, btnForge, OnTarget, OnClickSlot, OnClickAdd, OnClickSub, OnClickMode, OnClickQuality, OnClickForge)

using M::Language;

void ForgeCell::UpdateUI()
{
    const auto head = New<CommonCellData>(data->up->BasePet());
    head->hideNum = true;
    icon->Data(head);
    icon->setGrey(data->card < 1);
    txt_number->text = std::to_string(data->card);
    img_select->Shown(data->IsShow);
}

void Forge::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::pet->onValueChangedPetOne.Add(*this, &Forge::onChangePet);
    cards->pick.Add(*this, &Forge::OnPickCard);
}

/// Called after any change of the player's records. For example, a higher VIP level allows more fusions.
void Forge::OnRecordsChanged()
{
    ShowDay();
    SetNumber(std::max(1, number_));
}

void Forge::OnBeforeShow()
{
    in_.fill(0);
    number_ = 1;
    ShowDay();
    OnClickMode(0);
    SetNumber(1);
}

/// Returns how many more heroes the player can choose as the result of a fusion today.
int32_t Forge::Remainder()
{
    const auto& user = DataPort::user->data;
    const auto row = DataPort::vip->SelectFirstBase(user->vip);
    return (row ? row->melting_num : 0) - user->ChoFurnNum;
}

/// Shows how many heroes the player can still choose today.
void Forge::ShowDay()
{
    const auto row = DataPort::vip->SelectFirstBase(DataPort::user->data->vip);
    txt_day_max->text = Language::DebugGet(11025, { fmt::format("{}/{}", Remainder(), row ? row->melting_num : 0) }); // "Heroes you can…"
}

// ---- The cards that are used up ----

std::vector<int32_t> Forge::InSlots() const
{
    std::vector<int32_t> heroes;
    std::ranges::copy_if(in_, std::back_inserter(heroes), [](int32_t pid) { return pid != 0; });
    return heroes;
}

/// Lists the heroes of which the player has cards. Cards that lie in the slots don't count.
void Forge::ShowCards()
{
    forgeCellVos.clear();
    for (const auto& hero : DataPort::pet->GetAllUserPet()) {
        if (hero->card > 0 && !hero->BasePet()->IsRole())
            forgeCellVos.push_back(New<ForgeCellVo>(ForgeCellVo {
                hero, hero->card - int32_t(std::ranges::count(in_, hero->pid)), isQuick_ && hero->BasePet()->quality == quality_ }));
    }
    std::ranges::stable_sort(forgeCellVos, {}, [](const auto& each) { return std::pair(each->up->BasePet()->quality, each->up->pid); });
    cards->Rows(forgeCellVos);
}

/// Puts a card of the chosen hero into the first free slot.
void Forge::OnPickCard(int32_t row)
{
    const auto& card = forgeCellVos.at(row);
    if (isQuick_)
        return;
    if (card->card < 1)
        return TipPort::ViewSys(Language::DebugGet(1043)); // "Not enough cards of this hero."
    const auto slot = std::ranges::find(in_, 0);
    if (slot == in_.end())
        return;
    *slot = card->up->pid;
    --card->card;
    cards->Refresh();
    SlideListHandle();
    world.Get<audio::Mixer>().Play("Click2");
}

/// Takes a card out of its slot.
void Forge::OnClickSlot(int32_t index)
{
    if (std::exchange(in_.at(index), 0) == 0)
        return TipPort::ViewSys(Language::DebugGet(11013)); // "Put in some cards first."
    ShowCards();
    SlideListHandle();
}

/// Empties the slots whose cards the player no longer has, beginning with the last.
void Forge::onChangePet()
{
    for (size_t i = in_.size(); i-- > 0;) {
        const auto hero = in_[i] != 0 ? DataPort::pet->GetUserPetPID(in_[i]) : nullptr;
        if (in_[i] != 0 && (!hero || hero->card < std::ranges::count(in_, in_[i])))
            in_[i] = 0;
    }
    ShowCards();
    SlideListHandle();
    SetNumber(1);
}

int32_t Forge::LowestQuality() const
{
    int32_t lowest = fusion::best;
    for (const int32_t pid : InSlots())
        lowest = std::min(lowest, DataPort::pet->SelectFirstBase(pid)->quality);
    return lowest;
}

/// Shows the cards in the slots, and the heroes into which they can be fused.
void Forge::SlideListHandle()
{
    for (size_t i = 0; i < slots.size(); ++i)
        slots[i]->Data(in_[i] != 0 ? New<CommonCellData>(DataPort::pet->SelectFirstBase(in_[i])) : nullptr);
    if (isQuick_)
        return;
    const std::vector<int32_t> heroes = InSlots();
    const auto count = int32_t(heroes.size());
    const int32_t before = std::exchange(cellNumber_, count);
    // Cards can be fused in groups of two, three, four or six. Two or three make a random hero, four one that the player chooses, and with
    // six he can do either.
    if (count < 2 || count == 5)
        targets->ClearData();
    else if (count != before)
        targets->SetData(
            count < 4 ? std::vector<Ptr<Base_pet>>() : fusion::Candidates(fusion::QualityAfter(LowestQuality(), count), heroes),
            /*hasAnybody=*/count != 4);
    FreeForgeExpense();
}

// ---- The new card ----

/// Called when another hero is in the middle of the list of possible results.
void Forge::OnTarget()
{
    const auto hero = DataPort::pet->SelectFirstBase(targets->SelectNumber());
    txtTarget->text = targets->IsEmpty() ? "" : hero ? hero->name : Language::DebugGet("heroes/anybody");
    SetNumber(number_);
}

// ---- The number of fusions, and their price ----

/// Sets how often the cards are fused, within the daily limit.
void Forge::SetNumber(int32_t number)
{
    const int32_t most = std::max(0, Remainder());
    number_ = std::clamp(number, std::min(1, most), most);
    txt_count->text = std::to_string(number_);
    FreeForgeExpense();
}

int32_t Forge::Fusions(const Cards& cards, int32_t quality, bool isNamed)
{
    fusion::Pool pool {};
    for (const auto& card : cards) {
        if (card->IsShow)
            pool[std::clamp(card->up->BasePet()->quality, 0, fusion::best)] += card->card;
    }
    const int32_t most = fusion::Fusions(pool, quality);
    return isNamed ? std::clamp(Remainder(), 0, most) : most;
}

std::string Forge::CountText(int32_t times, bool isNamed)
{
    return Language::DebugGet(11012, { fmt::format("{}/{}", times, isNamed ? std::to_string(Remainder()) : "∞") }); // "Fusions: {0}"
}

/// Shows the price of the fusions. Without one, there is nothing to fuse, and the button is grey.
void Forge::FreeForgeExpense()
{
    const int32_t times = isQuick_ ? Fusions(forgeCellVos, quality_, IsNamed()) : IsNamed() ? number_ : std::max(1, number_);
    const int64_t fee
        = isQuick_ ? fusion::Fee(quality_, /*cards=*/6, IsNamed()) : fusion::Fee(LowestQuality(), int32_t(InSlots().size()), IsNamed());
    txt_number->text = std::to_string(times * fee);
    txt_forgemax_number->Shown(isQuick_);
    txt_forgemax_number->text = CountText(times, IsNamed());
    fire->Shown(times * fee > 0);
    btnForge->grey = !fire->Shown();
}

// ---- The quick mode: all cards of one quality ----

/// Switches between the ordinary mode (0), with cards in slots, and the quick mode (1).
void Forge::OnClickMode(int32_t mode)
{
    isQuick_ = mode == 1;
    in_.fill(0);
    cellNumber_ = 0;
    ordinary->Shown(!isQuick_);
    quick->Shown(isQuick_);
    objCount->Shown(!isQuick_);
    if (isQuick_) {
        ShowCards(); // sorts the cards, the lowest quality first
        return OnClickQuality(forgeCellVos.empty() ? 1 : std::min(forgeCellVos[0]->up->BasePet()->quality, fusion::best - 1));
    }
    ShowCards();
    SlideListHandle();
}

/// Chooses the quality of which the quick mode uses all cards.
void Forge::OnClickQuality(int32_t quality)
{
    quality_ = quality;
    for (size_t i = 0; i < qualities.size(); ++i)
        qualities[i]->frame = int32_t(i) + 1 == quality ? "tabon" : "tab";
    ShowCards();
    targets->SetData(fusion::Candidates(std::min(fusion::best, quality + 1)), /*hasAnybody=*/true);
}

// ---- Fusing ----

void Forge::OnClickForge()
{
    if (guard_.Takes()) // false if the last click was less than two seconds ago
        isQuick_ ? ForgeAll() : ForgeSome();
}

/// Fuses the cards in the slots, as often as the player has chosen.
void Forge::ForgeSome()
{
    const std::vector<int32_t> heroes = InSlots();
    const size_t count = heroes.size();
    if (count == 0)
        return TipPort::ViewSys(Language::DebugGet(11013)); // "Put in some cards first."
    if (count == 1 || count == 5 || (count == 6 && LowestQuality() == fusion::best)) // six cards of the best quality can't become better
        return TipPort::ViewSys(Language::DebugGet(11014)); // "The card furnace takes two, three, four or six cards."
    if (number_ < 1 && IsNamed())
        return TipPort::ViewSys(Language::DebugGet(11026)); // "You can choose no more heroes today."
    const int32_t times = std::max(1, number_);
    std::string list;
    for (const int32_t pid : heroes) {
        const auto hero = DataPort::pet->GetUserPetPID(pid);
        if (hero && hero->card < std::ranges::count(heroes, pid) * times)
            return TipPort::ViewSys(Language::DebugGet(348)); // "Not enough materials."
        list += fmt::format("{}{}:1", list.empty() ? "" : ",", pid);
    }
    Request("FurnaceNew.ordinaryFuse", { { "cardlist", list }, { "num", times }, { "assignation", std::max(0, targets->SelectNumber()) } })
        .Send(*this, [](Forge& screen, const json::object& reply) {
            ShowAwards(reply);
            screen.ShowDay();
            screen.FreeForgeExpense();
        });
}

/// Opens the window in which the player can exclude some cards from the fusion.
void Forge::ForgeAll()
{
    if (Fusions(forgeCellVos, quality_, /*isNamed=*/false) < 1)
        return TipPort::ViewSys(Language::DebugGet(348)); // "Not enough materials."
    if (IsNamed() && Remainder() < 1)
        return TipPort::ViewSys(Language::DebugGet(11026)); // "You can choose no more heroes today."
    MainController::OpenUI("ForgeOneKey", { .data = New<ForgeOneKeyVo>(ForgeOneKeyVo { quality_, targets->SelectNumber() }) });
}

void Forge::ShowAwards(const json::object& reply)
{
    const json::value* awards = reply.if_contains("addWards");
    if (!awards)
        return;
    TheWorld().Get<audio::Mixer>().Play("MissionOK");
    MainController::OpenUI("TipAwardNew", { .data = values::Text(*awards) });
}
