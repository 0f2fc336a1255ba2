#include "ui/common/heroes/formationtowercell.h"

#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/challengerows.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/shop/afford.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(FormationTowerCell, wounded, slideHp, btnReset, txtMoney, OnClickBtn)

using M::Language;

namespace {

enum Cure : int32_t { Heal = 1, Revive = 2 }; // ids of rows in base_tower

}

const char* FillOfLife(float share)
{
    constexpr float critical = 0.1f, low = 0.3f;
    return share < critical ? "barlife" : share < low ? "barlow" : "barwell";
}

/// Returns what the hero needs now, healing or reviving, with its price. Returns null if the hero isn't wounded enough.
Ptr<Base_tower> FormationTowerCell::Offer() const
{
    return data->blood > wounded ? nullptr : DBH().GetBaseData<Base_tower>(data->blood <= 0 ? Revive : Heal);
}

void FormationTowerCell::SetData(Ptr<User_pet> hero)
{
    data = std::move(hero);
    slideHp->value = data->blood / 100;
    slideHp->fill = FillOfLife(slideHp->value);
    const auto offer = Offer();
    btnReset->Shown(bool(offer));
    if (!offer)
        return;
    const auto vip = DataPort::vip->SelectFirstBase(DataPort::user->data->vip);
    const bool isDead = data->blood <= 0;
    // How often that is still possible with the player's VIP level.
    const int32_t left = !vip ? 0 : isDead ? vip->tower_revivalnum - data->revival : vip->tower_hpnum - data->addBloodNum;
    btnReset->text = Language::DebugGet(isDead ? 21003 : 21004); // "Revive", "Heal"
    btnReset->grey = left < 1;
    btnReset->touch = left < 1 ? Touchable::Off : Touchable::On;
    txtMoney->text = std::to_string(offer->price);
}

/// Asks whether to pay for healing or reviving the hero.
void FormationTowerCell::OnClickBtn()
{
    const auto offer = Offer();
    if (!offer)
        return;
    // "Revive this hero for {0} pearls?", "Heal this hero for {0} pearls?"
    TipPort::ViewAnswer(Language::DebugGet(data->blood <= 0 ? 21005 : 21001, { int64_t(offer->price) }),
        [self = Ref<FormationTowerCell>(*this), price = offer->price] {
            if (self)
                self->Pay(price);
        });
}

void FormationTowerCell::Pay(int32_t price)
{
    if (!Afford("spar", price))
        return;
    Request(data->blood <= 0 ? "Tower.RivivalPet" : "Tower.AddPetBlood", { { "pid", data->pid } }).Send(*this);
}
