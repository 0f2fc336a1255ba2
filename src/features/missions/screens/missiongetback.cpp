#include "features/missions/screens/missiongetback.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/missions/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/missions/model/buybackport.h"
#include "features/missions/model/buybackprice.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(MissionGetBack, updataUI)
DESCRIBE(MissionCellBuyBack, txt_title, txt_spr, txtNum, btnGet, icoMonsy, isGetIcon, awardCell, OnClickButton)

using M::Language;

void MissionGetBack::OnCreate()
{
    DataPort::bugBack->onValueChanged.Add(*this, &MissionGetBack::updataUI);
    updataUI();
}

void MissionGetBack::updataUI()
{
    auto offers = Where(DataPort::bugBack->UserBuyback(), [](const User_buyback& offer) { return !offer.overdue() && offer.baseData(); });
    std::ranges::stable_sort(offers, {}, [](const auto& offer) { return std::pair(offer->isGet, offer->Days()); });
    Rows(offers);
    BeginAt(-1); // -1: the rows slide in
}

/// Shows awards that the player has missed, and what it costs to get them now.
void MissionCellBuyBack::Show(const Any& given)
{
    VO = given.Record<User_buyback>();
    const auto row = VO ? VO->baseData() : nullptr;
    if (!row)
        return;
    moneyCost = BuyBackPrice(*row, VO->num, VO->max);
    txt_title->text = Language::Get(11030, { std::to_string(VO->Days()) }) + row->content; // "# d ago: "
    txt_spr->text = std::to_string(moneyCost);
    txtNum->text = fmt::format("{}: {}/{}", Language::Get(11058), VO->num, VO->max); // "Left"
    icoMonsy->src = "money/" + row->moneyType();
    isGetIcon->Shown(VO->isGet);
    btnGet->Shown(!VO->isGet);
    awardCell->setData(row->award);
}

/// Buys the missed awards. If the player hasn't enough money, offers to open the screen where he can get some.
void MissionCellBuyBack::OnClickButton()
{
    const auto& user = *DataPort::user->data;
    const std::string money = VO->baseData()->moneyType();
    const auto offer = [](int32_t text, const char* view) {
        TipPort::ViewAnswerGo(Language::Get(text), Language::Get(4), [view] { MainController::OpenUI(view); }); // "Get more"
    };
    if (money == "gold" && user.gold < moneyCost)
        return offer(7, "GoldPointing"); // "You don't have enough gold. Get more?"
    if (money == "spar" && user.spar < moneyCost)
        return offer(8, "Charge"); // "You don't have enough pearls. Get more?"
    if (!guard_.Takes())
        return;
    Request("BuyBack.update_buyback", { { "id", VO->id } }).Finishes().Send(*this, [](MissionCellBuyBack&, const json::object& reply) {
        TipPort::ShowAwards(reply);
    });
}
