#include "features/guild/screens/plays/gameguess.h"

#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/guild/personalrecords.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/texts/language.h"
#include "features/guild/model/guessgame.h"
#include "features/guild/model/guildboss.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/whenclosed.h"

#include <fmt/format.h>

DESCRIBE(GameGuessListCell, txtNo, txtName, txtTime, txtAwards)
DESCRIBE(GameGuessDiceController, face)
DESCRIBE(GameGuessExtraCell, item, contTxt)
DESCRIBE(GameGuessResultPanel, imgRound, imgTarget, bg, imgResult, txtResult, awardList, addAwardList, sound)
DESCRIBE(GameGuessController, bonus, txtBonus, txtSerialWin, txtLeast, txtBestPlayer, txtBestAward, txtToday, txtAwards, filterToggle,
    dices, guessList, OnClickResult, OnClickAddNum, OnClickBtnOpenHelp, OnFilterToggle, CheckDay)

using M::Language;

namespace {

const Ptr<User_gameGuess>& Mine() { return DataPort::guessGame->userGuess; }

/// Returns a setting of the dice game, such as "EXTRA_COST", or an empty text if it doesn't exist.
std::string Setting(std::string_view type)
{
    const auto row = Rows<Base_guild_craps>().First([&](const Base_guild_craps& each) { return each.type == type; });
    return row ? row->value : "";
}

/// Returns the price of a further guess in pearls, which is the first entry of the setting.
std::string PriceOfGuess()
{
    const std::string costs = Setting("EXTRA_COST");
    const std::string price(values::Entry(values::Entry(costs, 0), 1, ':'));
    return price.empty() ? "0" : price;
}

Ptr<Base_vip> VipRow(int32_t lv)
{
    return Rows<Base_vip>().First([&](const Base_vip& row) { return row.lv == lv; });
}

/// Returns the key under which this device stores whether the player wants to skip the rolling dice.
std::string SkipKey() { return std::to_string(DataPort::user->Uid()) + "#guessSkipAnimoter"; }
/// Returns the parameters that all requests of this game have: the id of the player's guild.
json::object OfGuild() { return { { "gid", DataPort::user->data->gid } }; }

}

// ---- Dice ----

void GameGuessDiceController::SetNum(int32_t num)
{
    began_ = -1;
    num_ = std::clamp(num, 1, 6);
    face->src = fmt::format("guild/die{}", num_);
    face->turn = face->shift.y = 0;
}

void GameGuessDiceController::Play(int32_t num)
{
    SetNum(num);
    began_ = world.clock.Now();
}

/// Animates the rolling die: it jumps, turns, and shows another face every few frames, more slowly towards the end.
void GameGuessDiceController::OnFrame()
{
    if (began_ < 0)
        return;
    const auto way = float((world.clock.Now() - began_) / seconds);
    if (way >= 1)
        return SetNum(num_);
    const float left = 1 - way;
    const bool isLast = left < 0.12f;
    face->src = fmt::format("guild/die{}", isLast ? num_ : 1 + int32_t(left * left * 24 + float(num_)) % 6);
    face->turn = 540 * left * left;
    face->shift.y = -70 * std::abs(std::sin(way * way * 3 * std::numbers::pi_v<float>)) * left;
}

// ---- The ranking ----

void GameGuessListCell::UpdateUI()
{
    txtNo->text = fmt::format("{}.", Data()->playerNo);
    txtName->text = Escaped(Data()->name);
    txtTime->text = Language::DebugGet(23153, { Data()->time }); // "Throws: {0}"
    txtAwards->text = "X" + std::to_string(Data()->awards);
}

/// Shows what each member has won today, and the best player so far.
void GameGuessController::UpdateGuessList(const json::object& reply)
{
    const json::value* best = reply.if_contains("rankMax");
    const json::array* list = values::ListIn(reply, "rankList");
    const bool hasBest = best && best->is_object() && !(list && list->empty());
    // "Best player: {0}", "Nobody has won yet"
    txtBestPlayer->text
        = hasBest ? Language::DebugGet(23145, { Escaped(values::TextIn(best->get_object(), "name")) }) : Language::DebugGet(23146);
    txtBestAward->text = fmt::format("X{}", hasBest ? values::IntIn(best->get_object(), "awardMax") : 0);
    if (!list)
        return;
    std::vector<Ptr<GameGuessListCellVo>> rows;
    for (const json::value& each : *list) {
        const json::object& row = each.as_object();
        rows.push_back(New<GameGuessListCellVo>(GameGuessListCellVo {
            int32_t(rows.size()) + 1, values::TextIn(row, "name"), values::IntIn(row, "num"), values::IntIn(row, "awardToday") }));
    }
    const auto played = std::ranges::count_if(rows, [](const auto& row) { return row->time > 0; });
    txtToday->text = Language::DebugGet(23147, { std::to_string(played), std::to_string(rows.size()) }); // "{0} of {1} members have…"
    guessList->Rows(rows);
}

// ---- The screen ----

void GameGuessController::OnCreate()
{
    UIViewController::OnCreate();
    filterToggle->On(Prefs().Get(SkipKey(), 0) != 0);
}

void GameGuessController::OnFilterToggle(bool isOn) { Prefs().Set(SkipKey(), isOn ? 1 : 0); }

void GameGuessController::OnAfterShow()
{
    DataPort::guild->GuildMemberType = 2; // the back button opens the tab with the activities
    StopDice();
    UpdateUI();
    Ask();
    Repeat(1, 1, "CheckDay");
}

/// Loads the data again when a new day begins, because guesses and winners are counted for each day.
void GameGuessController::CheckDay()
{
    if (day_ != GuildBoss::Today() && !throw_.Running())
        Ask();
}

/// Requests the player's guesses and the ranking of today.
void GameGuessController::Ask()
{
    day_ = GuildBoss::Today();
    Request("Guild_craps.initCrops", OfGuild()).Send(*this, [](GameGuessController& screen, const json::object& reply) {
        screen.day_ = GuildBoss::Today(); // calculated again, because the reply has corrected the client's copy of the server time
        screen.UpdateUI();
        screen.UpdateGuessList(reply);
    });
}

void GameGuessController::OnBeforeHide()
{
    throw_.Stop();
    for (const auto& die : dices)
        die->alpha = 1;
    TipPort::ViewUnblock(*this);
}

void GameGuessController::OnClickBtnOpenHelp() { TipPort::ViewExplain(9); }

void GameGuessController::StopDice()
{
    for (const auto& die : dices)
        die->Stop();
}

/// Shows what the player has won today, and how many guesses he has left.
void GameGuessController::UpdateUI()
{
    if (!Mine())
        return;
    constexpr std::array kinds { "gold", "consCoin", "gexp", "devote" };
    for (const auto& total : txtAwards)
        total->text = "X0"; // the player has won nothing today
    for (const std::string& entry : values::Split(Mine()->award)) {
        const auto kind = std::ranges::find(kinds, values::Entry(entry, 0, ':')) - kinds.begin();
        if (size_t(kind) < txtAwards.size())
            txtAwards[size_t(kind)]->text = "X" + std::string(values::Entry(entry, 1, ':'));
    }
    txtSerialWin->text = Language::DebugGet(23148, { Mine()->serialWin, Setting("CRAPS_TIMES") }); // "Wins in a row: {0}. Guesses a…"
    txtLeast->text = Language::DebugGet(23149, { Mine()->GetLeastCount() }); // "Guesses left: {0}"
    const auto& guild = DataPort::guild->userGuild;
    const auto science = guild ? guild->GetUserGuildScience(GuildScienceType::GUESS) : nullptr;
    bonus->Shown(bool(science));
    txtBonus->text = fmt::format("+{}%)", science ? science->Count() : 0);
    UpdateRedMessage();
}

void GameGuessController::UpdateRedMessage()
{
    for (const char* key : { "guild/game/guess", "guild/game", "guild" })
        DataPort::redMessage->UpdateMessageByName(key);
}

// ---- One guess ----

void GameGuessController::OnClickResult(int32_t value)
{
    if (throw_.Running() || !guard_.Takes() || !Mine())
        return;
    if (Mine()->GetLeastCount() < 1) {
        IsCanAddNum();
        return;
    }
    json::object bet = OfGuild();
    bet["bet"] = value == -1 ? 0 : 1;
    Request("Guild_craps.betCrops", std::move(bet)).Send(*this, &GameGuessController::OnBetCallBack);
}

/// Shows the result of a guess, after the dice have rolled if the player wants to see them.
void GameGuessController::OnBetCallBack(const json::object& reply)
{
    if (filterToggle->On())
        return OpenResult(reply);
    TipPort::ViewBlock(*this);
    throw_ = Start(ThrowDice(reply));
}

/// Rolls the dice one after the other, then shows the result.
Routine GameGuessController::ThrowDice(json::object reply)
{
    const std::vector<int32_t> thrown = values::Numbers(values::TextIn(reply, "craps"));
    for (const auto& die : dices)
        die->alpha = 0; // invisible, but it keeps its place in the layout
    for (size_t i = 0; i < dices.size(); ++i) {
        co_await Seconds(0.5);
        dices[i]->alpha = 1;
        world.Get<audio::Mixer>().Play("DiceRoll");
        dices[i]->Play(i < thrown.size() ? thrown[i] : 6);
    }
    co_await Seconds(GameGuessDiceController::seconds * 0.9 + 0.5); // the last die comes to rest, and is seen for a moment
    TipPort::ViewUnblock(*this);
    OpenResult(reply);
}

/// Opens the window for a win or for a defeat.
void GameGuessController::OpenResult(const json::object& reply)
{
    const auto result = New<GameGuessResult>(reply);
    const std::string panel = result->isWin ? "GameGuessSucceed" : "GameGuessLose";
    MainController::directOpen(panel, { .parent = UIController::CanvasFront(), .data = result, .isAdd = true });
    WhenClosed(panel, [screen = Ref<GameGuessController>(*this)] {
        if (screen)
            screen->UpdateUI();
    });
    if (filterToggle->On()) { // the player doesn't want to wait for the dice
        const std::vector<int32_t> thrown = values::Numbers(values::TextIn(reply, "craps"));
        for (size_t i = 0; i < std::min(dices.size(), thrown.size()); ++i)
            dices[i]->SetNum(thrown[i]);
    }
    UpdateGuessList(reply);
}

// ---- Buying more guesses ----

/// Offers to buy another guess, or a higher VIP level if this one has none left. Returns false if neither is possible.
bool GameGuessController::IsCanAddNum()
{
    if (!Mine())
        return false;
    const int32_t left = Mine()->GetVipLeastCount(), lv = DataPort::user->data->vip;
    if (left == 0 && !VipRow(lv + 1)) {
        TipPort::ViewSys(Language::DebugGet(23150)); // "No more guesses can be bought today."
        return false;
    }
    const auto vip = VipRow(lv);
    // "Your VIP level allows no more guesses today. A higher level allows more.", "Buy another guess for {0} pearls? Left: {1}/{2}."
    TipPort::ViewDialog(
        { .content = left < 1 ? Language::DebugGet(23152) : Language::DebugGet(23151, { PriceOfGuess(), left, vip ? vip->crapsNum : 0 }),
            .isAnswer = true,
            .enterBtnName = Language::DebugGet(left < 1 ? 42005 : 1), // "VIP", "OK"
            .onEnter = [screen = Ref<GameGuessController>(*this)] {
                if (screen)
                    screen->BuyGuess();
            } });
    return true;
}

/// Buys a guess, or opens the VIP screen if the player's level allows no more today.
void GameGuessController::BuyGuess()
{
    const auto refresh = [](GameGuessController& screen) {
        screen.StopDice();
        screen.UpdateUI();
    };
    if (Mine()->GetVipLeastCount() < 1) {
        if (MainController::OpenUI("VIP"))
            WhenClosed("VIP", [screen = Ref<GameGuessController>(*this), refresh] {
                if (screen)
                    refresh(*screen);
            });
        return;
    }
    if (DataPort::user->data->spar < values::ParseLong(PriceOfGuess()))
        return TipPort::ViewSys(Language::DebugGet(345)); // "Not enough pearls."
    Request("Guild_craps.addCropsNum").Send(*this, refresh);
}

// ---- The result ----

// "cAward" is the award for the guess, "dAward" that for three equal dice, and "eAward" that for several wins in a row.
GameGuessResult::GameGuessResult(const json::object& reply)
    : isWin(values::IntIn(reply, "isWin") == 1)
    , round(values::IntIn(reply, "isDice") != 0)
    , keep(!values::TextIn(reply, "eAward").empty())
    , result(values::IntIn(reply, "isBig") == 1 ? 0 : 1)
    , total(values::IntIn(reply, "total"))
    , awards(values::TextIn(reply, "cAward"))
{
    for (const std::string& award : values::Split(values::TextIn(reply, "dAward")))
        addAwards.push_back({ award, false });
    for (const std::string& award : values::Split(values::TextIn(reply, "eAward")))
        addAwards.push_back({ award, true });
}

void GameGuessExtraCell::UpdateUI()
{
    item->Data(New<CommonCellData>(Data()->award));
    item->onPointerClick = [](const Ref<CommonCell>&) { }; // a tap doesn't open the tip
    contTxt->text = Language::DebugGet(Data()->isStreak ? 23155 : 23154); // "In a row", "Three of a kind"
}

void GameGuessResultPanel::OnAfterShow() { world.Get<audio::Mixer>().Play(sound); }

void GameGuessResultPanel::UpdateUI()
{
    const GameGuessResult& shown = *Data();
    imgRound->Shown(shown.round);
    imgTarget->Shown(shown.keep);
    imgResult->src = shown.result == 0 ? "guild/dicebig" : "guild/dicesmall";
    txtResult->text = Language::DebugGet(23156, { shown.total }); // "Total: {0}"
    awardList->OnClickCell = [](const Ref<CommonCell>&) { }; // a tap doesn't open the tip
    awardList->setData(shown.awards);
    std::vector<Ptr<GameGuessResult::Extra>> extras;
    for (const auto& extra : shown.addAwards)
        extras.push_back(New<GameGuessResult::Extra>(extra));
    addAwardList->Shown(!extras.empty());
    addAwardList->Rows(extras);
    bg->h = float(extras.empty() ? 1 : 2) * 140 + 130; // a line of awards needs 140, the rest 130
}
