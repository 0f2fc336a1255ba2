#include "features/shop/screens/draws/treasuredraw.h"

#include "core/above/teach.h"
#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/gems-items/port.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/rows.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "game/singleton.h"
#include "net/playernews.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(LotteryDrawCardV2_token, choose, preview, img, txtName, txt_number, OnClickChoose, OnClickPreview)
DESCRIBE(LotteryDrawCardV2_previewCell, icon, txt_name, txt_probability)
DESCRIBE(LotteryDrawCardV2, callEquip, toggleClickShow, toggleClickEnter, obj_token, obj_preview, obj_expense, light, obj_btn_equip, award,
    tokens, txtName, txtChest, txt_number, preview1, preview2, imgChest, OnChangeToggleTenShow, OnChangeToggleEnter, OnClickSelectToken,
    OnClickPreview, OnClickConfirm, OnClickCancel, OnClickCallEquip, OnClickReturnMain, OpenExpense)

using M::Language;

namespace {

constexpr std::array<const char*, 3> pictures { "shop/tidechest", "shop/moonchest", "shop/captainchest" };

std::string StoredKey(std::string_view setting) { return fmt::format("{}{}", DataPort::user->data->uid, setting); }
std::string Today() { return std::to_string(Singleton::Instance()->dayZero); }

/// Returns whether the player has the key of a chest, which pays for it instead of pearls.
bool HasToken(const Base_box_treasure& row)
{
    return !row.cost_item.empty() && DataPort::item->GetUserIsHasNum(row.cost_item, /*isTip=*/false);
}

/// Returns the text with the price of a chest. It costs a key if the player has one, otherwise pearls.
std::string PriceText(const Base_box_treasure& row)
{
    if (HasToken(row)) {
        const std::string icon = fmt::format("<sprite name={}>", CommonCellData(row.cost_item).urlPic);
        return Language::DebugGet(877, { icon, DataPort::item->GetUserHasNum(row.cost_item) }); // "{0} You have {1}"
    }
    const std::vector<std::string> cost = values::SplitAll(row.cost, ':');
    return cost.size() < 2 ? "" : fmt::format("<sprite name={}> X{}", cost[0], cost[1]);
}

/// Reads the possible content of a chest, which has the form "awards|…|chances". The last two parts may be missing.
std::vector<Ptr<LotteryDrawCardV2_previewVo>> PreviewOf(const std::string& text)
{
    const std::vector<std::string> parts = values::SplitAll(text, '|');
    const std::vector<std::string> chances = parts.size() > 2 ? values::Split(parts[2]) : std::vector<std::string>();
    std::vector<Ptr<LotteryDrawCardV2_previewVo>> rows;
    for (const std::string& award : values::Split(parts.at(0))) {
        const float chance = rows.size() < chances.size() ? values::ParseFloat(chances[rows.size()]) : 0;
        rows.push_back(New<LotteryDrawCardV2_previewVo>(award.find(':') != award.npos ? award : award + ":1", chance));
    }
    return rows;
}

}

// ---- One of the chests ----

void LotteryDrawCardV2_token::SetData(const Ptr<Base_box_treasure>& row)
{
    img->src = pictures[std::clamp(row->type - 11, 0, 2)]; // the chests have the types 11 to 13
    txtName->text = row->name;
    txt_number->text = PriceText(*row);
}

void LotteryDrawCardV2_previewCell::Show(const Any& given)
{
    const auto vo = given.Record<LotteryDrawCardV2_previewVo>();
    const auto content = New<CommonCellData>(vo->award);
    content->hideNum = true;
    icon->Data(content);
    const auto hero = content->originData.Record<Base_pet>();
    if (hero && vo->probability == 0) // only for the list of possible heroes; in other lists a tap on the cell opens the hero's description
        icon->onPointerClick = [id = hero->id](Ref<CommonCell>) { MainController::OpenUI("CallHero", { .data = id }); };
    else
        icon->onPointerClick = nullptr;
    txt_name->text = content->name;
    txt_probability->text = vo->probability > 0 ? values::Shown(vo->probability * 100) + "%" : "";
}

// ---- The page with the three chests ----

void LotteryDrawCardV2::OnCreate()
{
    base_Box_Treasures = DBH().SelectDB<Base_box_treasure>("base_box_treasure", "type in (11, 12, 13)", "type");
    award->panel = *this;
    for (int32_t i = 0; i < std::ssize(tokens); ++i)
        tokens[i]->Shown(i < std::ssize(base_Box_Treasures));
    world.Get<PlayerNews>().changed.Add(*this, &LotteryDrawCardV2::UpdateUICardInfo);
}

/// Restores the player's settings. "Don't ask again today" is valid until midnight on the server.
void LotteryDrawCardV2::OnStart()
{
    toggleClickShow->On(Prefs().Get(StoredKey("cardTenClickShow"), 0) != 0);
    toggleClickEnter->On(Prefs().Get(StoredKey("cardTimeTip"), "") == Today());
    obj_btn_equip->Shown(OpenFunc::_LotteryDrawCardV2_Btn_Equip());
    UpdateUICardInfo();
}

void LotteryDrawCardV2::UpdateUICardInfo()
{
    for (size_t i = 0; i < std::min(tokens.size(), base_Box_Treasures.size()); ++i)
        tokens[i]->SetData(base_Box_Treasures[i]);
}

/// Stores whether the awards are revealed automatically.
void LotteryDrawCardV2::OnChangeToggleTenShow(bool isOn) { Prefs().Set(StoredKey("cardTenClickShow"), isOn ? 1 : 0); }

/// Stores whether chests are opened without a question for the rest of the day.
void LotteryDrawCardV2::OnChangeToggleEnter(bool isOn) { Prefs().Set(StoredKey("cardTimeTip"), isOn ? Today() : ""); }

std::string LotteryDrawCardV2::Picture() const { return pictures.at(size_t(i_token_index)); }

void LotteryDrawCardV2::OnClickOpenView(Page page)
{
    obj_token->Shown(page == Page::Token);
    obj_preview->Shown(page == Page::Preview);
    obj_expense->Shown(page == Page::Expense);
    award->Shown(page == Page::Award);
}

/// Returns whether the player can pay for a chest, with its key or with pearls.
bool LotteryDrawCardV2::HasCostMoney(int32_t index) const
{
    const auto& row = *base_Box_Treasures.at(size_t(index));
    const std::vector<std::string> cost = values::SplitAll(row.cost, ':');
    return HasToken(row) || (cost.size() > 1 && DataPort::user->data->spar >= values::ParseLong(cost[1]));
}

/// Chooses a chest. Its price is shown first, unless the player wants no question today.
void LotteryDrawCardV2::OnClickSelectToken(int32_t index)
{
    if (!HasCostMoney(index))
        return TipPort::ViewSys(Language::DebugGet(5010)); // "Not enough pearls."
    if (!guard_.Takes())
        return;
    i_token_index = index;
    lotteryType = LotteryType::Common;
    if (index == 0)
        Teach::StepNext("DrawCardStart2");
    if (toggleClickEnter->On()) // the player wants to buy without a question
        return OnClickConfirm();
    world.Get<audio::Mixer>().Play("ChestChosen");
    OpenExpense();
}

/// Shows the chosen chest and its price.
void LotteryDrawCardV2::OpenExpense()
{
    const auto& row = *base_Box_Treasures.at(size_t(i_token_index));
    imgChest->src = Picture();
    txtChest->text = row.name;
    txt_number->text = PriceText(row);
    OnClickOpenView(Page::Expense);
    imgChest->scale = light->scale = glm::vec2(0.5f);
    world.tweens.To(*imgChest, &Widget::scale, glm::vec2(1), 0.4).With(Ease::BackOut);
    world.tweens.To(*light, &Widget::scale, glm::vec2(1), 0.5).With(Ease::BackOut);
}

/// Shows the possible content of a chest.
void LotteryDrawCardV2::OnClickPreview(int32_t index)
{
    const auto& row = *base_Box_Treasures.at(size_t(index));
    txtName->text = Language::DebugGet(6004 + index); // "What the tide chest may hold"
    OnClickOpenView(Page::Preview);
    preview1->Rows(PreviewOf(row.preview_ratio));
    preview2->Rows(PreviewOf(row.preview_hero));
    preview1->BeginAt(0);
    preview2->BeginAt(0);
}

/// Opens the chosen chest. The page only changes after the reply, so that the player can try again if the server refuses the draw.
void LotteryDrawCardV2::OnClickConfirm()
{
    award->TakeSnapshot();
    Request("Box.pump", { { "num", 10 }, { "type", base_Box_Treasures.at(size_t(i_token_index))->type } })
        .Send(*this, &LotteryDrawCardV2::OnDrawn);
}

void LotteryDrawCardV2::OnDrawn(const json::object& reply)
{
    const json::value* awards = reply.if_contains("award");
    if (!awards)
        return;
    Teach::StepNext(-1); // continues the tutorial, whatever it waits for
    OnClickOpenView(Page::Award);
    award->SetData(values::TextForm(*awards));
    const auto& row = *base_Box_Treasures.at(size_t(i_token_index));
    award->btnAgain->text
        // the button shows the price, because it can buy without a question
        = fmt::format("{}  {}", Language::DebugGet("shop/again"), PriceText(row));
}

void LotteryDrawCardV2::OnClickReturnMain()
{
    award->TakeSnapshot();
    OnClickOpenView(Page::Token);
}

void LotteryDrawCardV2::ShowFree(const std::string& awards)
{
    lotteryType = LotteryType::Free;
    i_token_index = 1; // the free draw has the picture of the second chest
    OnClickOpenView(Page::Award);
    award->SetData(awards);
}

void LotteryDrawCardV2::OnClickAgain()
{
    if (!HasCostMoney(i_token_index))
        return TipPort::ViewSys(Language::DebugGet(5010)); // "Not enough pearls."
    if (toggleClickEnter->On())
        return OnClickConfirm();
    OpenExpense();
}
