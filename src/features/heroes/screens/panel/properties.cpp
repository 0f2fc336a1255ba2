#include "features/heroes/screens/panel/properties.h"

#include "data/ports/dataport.h"
#include "data/records/pet.h"
#include "data/tables/heroes.h"
#include "data/tables/language.h"
#include "features/heroes/model/petport.h"
#include "features/heroes/screens/panel/heroupexp.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/widgets/attributerows.h"

DESCRIBE(HeroPetProperty, feeding, calling, values, progress, txtInfo, txtSource, btnCall, OnClickCall)

void HeroPetProperty::UpdateUI()
{
    const auto row = data->BasePet();
    const bool isHere = data->lv > 0;
    feeding->Shown(isHere && !data->IsRole());
    calling->Shown(!isHere);
    values->Parent()->Shown(!feeding->Shown());
    if (feeding->Shown())
        return feeding->SetData(data);
    values->Show(data->Property());
    txtInfo->text = row->info;
    const auto own = DataPort::pet->GetUserPetPID(row->id);
    const int32_t cards = own ? own->card : 0;
    progress->value = row->need > 0 ? std::min(1.f, float(cards) / float(row->need)) : 1;
    progress->text = fmt::format("{}/{}", cards, row->need);
    txtSource->text = row->source;
    const bool canCall = cards >= row->need;
    btnCall->frame = canCall ? "gold" : "quiet";
    btnCall->text = M::Language::DebugGet(canCall ? "heroes/summon" : "heroes/findcards");
}

/// Calls the hero, or leads to its cards.
void HeroPetProperty::OnClickCall()
{
    const auto row = data->BasePet();
    if (!HeroPetCard::Summon(row))
        HeroPetCard::SourceJump(*row);
}
