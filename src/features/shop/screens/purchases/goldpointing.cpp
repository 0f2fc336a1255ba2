#include "features/shop/screens/purchases/goldpointing.h"

#include "data/activities/gamerecords.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/shop/afford.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "features/shop/model/goldpointingmodel.h"
#include "features/shop/model/goldpointingport.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/convert.h"
#include "platform/world.h"
#include "ui/common/awards/tipawardsdrop.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(GoldRecordCellView, txtInfo)
DESCRIBE(GoldPointingController, _sparExchangeText, _sparText, _goldText, _sparExchange, _sparNumRunOut, initPrizePos, endPrizePos, list,
    UseGoldenNum, UseGoldenNumMax, OnClickHelp, ViewVipPrivilege)

using M::Language;

void GoldRecordCellView::Show(const Any& given)
{
    const auto record = given.Record<User_gold_pointing>();
    const std::string spar = " " + Func::MoneyItemToIcon(fmt::format("spar:{}", record->spar), 35, " ") + "  ";
    const std::string gold = Func::MoneyItemToIcon(fmt::format("gold:{}", record->gold), 35, "  ");
    txtInfo->text = Language::DebugGet(10022, { spar, gold }); // "{0} → {1}"
    if (record->multiple == 2)
        txtInfo->text += "   " + Language::DebugGet(10023, { "" }); // "Lucky strike {0}"
    else if (record->multiple > 2)
        txtInfo->text += "   " + Language::DebugGet(10023, { int64_t(record->multiple) }); // "Lucky strike {0}"
}

void GoldPointingController::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::user->onValueChanged.Add(*this, &GoldPointingController::Redraw);
    DataPort::goldPointting->onValueChanged.Add(*this, &GoldPointingController::ShowRecords);
    Redraw();
    ShowRecords();
    Request("GoldPointing.GetTodayGoldPointingList").Send(*this, [](GoldPointingController& screen) {
        screen.Redraw();
        screen.ShowRecords();
    });
}

/// Returns how many exchanges the player's VIP level allows on a day.
int32_t GoldPointingController::GoldenTotal() const
{
    const auto row = DataPort::vip->GetCurrLvBase();
    return row ? row->goldenTotal : 0;
}

void GoldPointingController::Redraw()
{
    const int32_t done = DataPort::user->data->goldenNum, total = GoldenTotal(), left = total - done;
    const std::string count = left < 1 ? fmt::format("<color=red>{}</color>/{}", left, total) : fmt::format("{}/{}", left, total);
    _sparExchangeText->text = Language::DebugGet(10025, { count }); // "Left today: {0}"
    _sparText->text = std::to_string(GoldPointingModel::getNeedSpar(done));
    _goldText->text = std::to_string(GoldPointingModel::getNeedGold(done));
    _sparExchange->Shown(left >= 1);
    _sparNumRunOut->Shown(left < 1);
}

/// Lists today's exchanges. The port may also contain earlier ones.
void GoldPointingController::ShowRecords()
{
    auto records = DataPort::goldPointting->queue.All();
    // `today` is when the day began on the server
    std::erase_if(records, [today = Func::GetServerUnixTimestamp()](const auto& record) { return record->timeStamp < today; });
    std::ranges::stable_sort(records, std::greater(), [](const auto& record) { return record->id; });
    list->Rows(std::vector<Any>(records.begin(), records.end()));
}

void GoldPointingController::UseGoldenNum()
{
    if (Afford("spar", GoldPointingModel::getNeedSpar(DataPort::user->data->goldenNum)))
        Exchange(1);
}

void GoldPointingController::UseGoldenNumMax()
{
    const int32_t done = DataPort::user->data->goldenNum;
    if (!Afford("spar", GoldPointingModel::getNeedSpar(done)))
        return;
    const auto offer = GoldPointingModel::getSparGold(done, GoldenTotal(), DataPort::user->data->spar);
    TipPort::ViewAnswer(Language::DebugGet(10026, { offer.count, offer.spar, offer.gold }), // "Change {1} pearls into {2} gold (x{0})?"
        [self = Ref<GoldPointingController>(*this), count = offer.count] {
            if (self)
                self->Exchange(count);
        });
}

/// Exchanges pearls, then plays an animation in which gold falls down and flies to the player's money.
void GoldPointingController::Exchange(int32_t count)
{
    const auto exchanged = [count](GoldPointingController& screen, const json::object& reply) {
        const json::value* awards = reply.if_contains("addWards");
        if (!awards)
            return;
        screen.world.Get<audio::Mixer>().Play("GoldPointFly");
        const auto drop = New<TipAwardsDropVO>();
        drop->awards = values::TextForm(*awards);
        drop->transSpawn = screen.initPrizePos->object;
        drop->transGround = screen.endPrizePos->object;
        drop->dropPosType = MainController::instance() ? 1 : 0; // 1: the gold flies to the main screen, 0: to the title bar
        drop->goldLow = 2 * count + 1;
        drop->goldMax = 2 * count + 3;
        TipPort::ViewAwardsDrop(drop);
    };
    Request("GoldPointing.SparExchangeGold", { { "num", count } }).Send(*this, exchanged);
}

void GoldPointingController::OnClickHelp() { TipPort::ViewExplain(35); }
void GoldPointingController::ViewVipPrivilege() { MainController::OpenUI("VIP"); }
