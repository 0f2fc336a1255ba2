#include "data/arguments/luckygame.h"
#include "data/arguments/openshop.h"
#include "data/ports/dataport.h"
#include "data/ports/petport.h"
#include "data/ports/user.h"
#include "data/records/pet.h"
#include "data/records/user.h"
#include "data/tables/dbhandle.h"
#include "data/tables/heroes.h"
#include "data/tables/language.h"
#include "data/tables/levels.h"
#include "data/tables/plans.h"
#include "data/tables/texts.h"
#include "platform/audio/mixer.h"
#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewcontroller.h"

// Small windows about possible prizes.

using M::Language;

/// A window that presents a hero without improvements. The argument is the hero's id.
class CallHero : public UIViewController<> {
private:
    void OnClickClose() { OnBackKey(); }
    void OnBeforeShow() override;

    Ref<HeroModel> heroModel;
    Ref<Label> txt_name, txt_rank;
    Ref<QualityImage> img_quality;
    std::vector<Ref<Image>> HookJade; // the hero's stars
};
DESCRIBE(CallHero, heroModel, txt_name, txt_rank, img_quality, HookJade, OnClickClose)

void CallHero::OnBeforeShow()
{
    const Any data = GetPinelineData();
    const int32_t* id = data.Value<int32_t>();
    const auto row = id ? DataPort::pet->SelectFirstBase(*id) : nullptr;
    if (!row)
        return;
    heroModel->ShowHero(row->id);
    txt_name->text = row->name;
    img_quality->Quality(row->quality);
    const auto growth = DBH().SelectFirstDB<Base_grow>("base_grow", "grow = ?", {}, { row->grow });
    txt_rank->text = growth ? growth->rank : "";
    for (int32_t i = 0; i < std::ssize(HookJade); ++i)
        HookJade[i]->grey = !growth || i >= growth->star;
}

/// A window with the prizes of the lucky wheel, and a button to spin again.
class TipLuckyGameAwardsController : public UIViewController<TipLuckyGameAwardsVo> {
private:
    void OnAfterShow() override { world.Get<audio::Mixer>().Play("AwardOpen"); }
    void UpdateUI() override;
    void OnClickClose() { OnBackKey(); }
    void OnClickConfirm();

    Ref<List> CellOne, cellTen;
};
DESCRIBE(TipLuckyGameAwardsController, CellOne, cellTen, OnClickConfirm, OnClickClose)

void TipLuckyGameAwardsController::UpdateUI()
{
    const bool isOne = data->type == 0;
    CellOne->Shown(isOne);
    cellTen->Shown(!isOne);
    if (!isOne)
        return cellTen->Rows(data->awards);
    auto first = data->awards;
    first.resize(std::min<size_t>(first.size(), 1));
    CellOne->Rows(first);
}

/// Spins the wheel again, once or ten times as before, if the player can pay.
void TipLuckyGameAwardsController::OnClickConfirm()
{
    const int32_t cost = data->type == 1 ? LuckyGamePrices::costTen : data->type == 0 ? LuckyGamePrices::costOne : 0;
    const bool canPay = DataPort::user->GetUser()->spar >= cost || LuckyGamePrices::freeCount >= 1;
    if (!canPay)
        TipPort::ViewSys(Language::DebugGet(172)); // "You can't afford this yet."
    else if (data->OnClickAction)
        data->OnClickAction(data->type);
    OnBackKey();
}

/// A window with the rules of the lucky wheel. The argument is the row of the event to which the wheel belongs.
class TipLuckyGameExplainController : public UIViewController<Base_plan> {
private:
    void UpdateUI() override;

    Ref<Label> txt_info;
};
DESCRIBE(TipLuckyGameExplainController, txt_info)

/// Fills the placeholders in the rules with the numbers of the event.
void TipLuckyGameExplainController::UpdateUI()
{
    constexpr size_t freeSpins = 3, price = 4; // places in a text such as "wheel#PRIZES#0#2#spar:20#spar:180"
    const std::vector<std::string> fields = values::Split(data->property, '#');
    const auto row = DBH().SelectFirstDB<Base_explain>("base_explain", "eid = 11");
    if (!row || fields.size() <= price)
        return;
    const std::string cost = values::Split(fields[price]).at(0);
    std::string text = row->content;
    // No text has "#least" at present.
    for (const auto& [place, value] : { std::pair<std::string, std::string>("#num", fields[freeSpins]),
             { "#cost", cost.substr(cost.find(':') + 1) }, { "#least", "2000" } })
        for (size_t at = text.find(place); at != text.npos; at = text.find(place, at + value.size()))
            text.replace(at, place.size(), value);
    txt_info->text = text;
}

/// A window with the player's VIP level and its advantages.
class TipUpdateVip : public UIViewController<> {
private:
    void OnClickClose() { OnBackKey(); }
    void OnBeforeShow() override;
    void OnRecordsChanged() override { OnBeforeShow(); }

    Ref<Label> vipLvText, vipInfoText;
};
DESCRIBE(TipUpdateVip, vipLvText, vipInfoText, OnClickClose)

void TipUpdateVip::OnBeforeShow()
{
    const int32_t lv = DataPort::user->data->vip;
    const auto row = DBH().SelectFirstDB<Base_vip_power>("base_vip_power", "lv = ?", {}, { lv });
    vipLvText->text = Language::DebugGet(10032, { lv }); // "VIP {0} privileges"
    if (row)
        vipInfoText->text = values::Join(values::Split(Language::WithBreaks(row->info), '\n'), "\n");
}
