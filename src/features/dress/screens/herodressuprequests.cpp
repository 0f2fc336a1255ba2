#include "features/dress/screens/herodressup.h"

#include "core/game/singleton.h"
#include "data/ports/dataport.h"
#include "data/ports/search.h"
#include "data/ports/user.h"
#include "data/records/dress.h"
#include "data/records/pet.h"
#include "data/tables/dresses.h"
#include "data/tables/language.h"
#include "features/dress/model/dressport.h"
#include "features/dress/model/dressrules.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"

// What the buttons of the costume page ask of the server.

static void Tell(int32_t text) { TipPort::ViewSys(M::Language::DebugGet(text)); }

/// Sends a request about the selected costume and tells of its success. The reply has changed the records by then, which draws the page.
void HeroUpDressUpController::Ask(const std::string& request, int32_t text)
{
    if (!selectDress_)
        return;
    Request(request, { { "did", selectDress_->Did() } })
        .Locks(btn_undress)
        .Locks(btn_dress)
        .Locks(btn_Deblocking)
        .Locks(btn_Buy)
        .Locks(btn_Resolve)
        .Send(*this, [text](HeroUpDressUpController& page, const json::object& reply) {
            page.UpdateCurStatus();
            page.TryOn();
            Tell(text);
            if (const json::value* awards = reply.if_contains("addWards"))
                TipPort::ViewAwardList(values::TextForm(*awards));
        });
}

/// Only one costume of a part is worn. Until the reply comes, the page shows none of that part.
void HeroUpDressUpController::OnClickEquipBuron()
{
    if (!selectDress_ || !selectDress_->ud)
        return;
    const int32_t part = selectDress_->ud->BaseDress()->part;
    const auto taken = Where(
        DataPort::dress->GetUserDresses(), [&](const User_dress& dress) { return dress.isequip && dress.BaseDress()->part == part; });
    for (const auto& dress : taken)
        dress->isequip = false;
    Request("Dress.equip", { { "did", selectDress_->Did() } })
        .Locks(btn_dress)
        .Send(
            *this,
            [](HeroUpDressUpController& page) {
                page.UpdateCurStatus();
                Tell(353);
            },
            [taken](HeroUpDressUpController& page) {
                for (const auto& dress : taken)
                    dress->isequip = true;
                page.UpdateCurStatus();
            });
}

void HeroUpDressUpController::OnClickBuy()
{
    if (!selectDress_ || !selectDress_->bd)
        return;
    const Base_dress& row = *selectDress_->bd;
    if (DataPort::dress->IsOwnedForGood(row))
        return Tell(1523);
    if (DataPort::user->Has("spar") < values::ParseInt(values::Entry(row.gain_buy, 1, ':')))
        return Tell(345);
    Ask("Dress.buy", 17);
}

void HeroUpDressUpController::OnClickDeblocking()
{
    if (!selectDress_ || !selectDress_->bd)
        return;
    switch (const auto how = DressRules::HowToUnlock(*selectDress_->bd)) {
    case DressRules::Unlock::Merge: return Ask("Dress.merge", 1526);
    case DressRules::Unlock::Exchange: return OnClickExchange();
    default: return Tell(static_cast<int32_t>(how));
    }
}

void HeroUpDressUpController::OnClickExchange()
{
    heroModel->Shown(false);
    obj_BuyFashion->Shown(true);
    fashionContent->Rows(DressRules::ForChips());
    fashionContent->ReloadData(0);
}

void HeroUpDressUpController::OnClickCloseObj()
{
    heroModel->Shown(true);
    obj_BuyFashion->Shown(false);
}

void HeroUpDressUpController::OnClickResolve_pieces()
{
    if (selectDress_ && selectDress_->udp)
        Ask("Dress.resolve_pieces", 1528);
}

/// Costumes that have ended go when the player leaves.
void HeroUpDressUpController::DelectDress()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    std::vector<std::string> ended;
    for (const auto& dress : DataPort::dress->GetUserDresses())
        if (!dress->isequip && dress->validtime != -1 && dress->validtime <= now && dress->isgain)
            ended.push_back(std::to_string(dress->did));
    if (ended.empty())
        return;
    Request("Dress.delete", { { "did", values::Join(ended) } })
        .Quietly()
        .Finishes()
        .Send(*this, [](HeroUpDressUpController&, const json::object& reply) {
            for (const int32_t id : values::Numbers(values::TextForm(reply.at("did"))))
                DataPort::dress->DelectDress(id);
        });
}

void HeroUpDressUpController::OnClickCollection() { MainController::OpenUI("CollectionAttribute", { .data = 0, .isAdd = true }); }
void HeroUpDressUpController::OnClickFitting() { MainController::OpenUI("DressUp", { .data = true }); }
void HeroUpDressUpController::OnClickHelp() { TipPort::ViewExplain(24); }
