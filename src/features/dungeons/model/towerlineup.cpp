#include "features/dungeons/model/towerlineup.h"

#include "core/above/notices.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/player/port.h"
#include "data/texts/language.h"

DESCRIBE(TowerUI::TowerVoManage)

using M::Language;

namespace TowerUI {

namespace {

constexpr int32_t stands = 5, openFromTheBeginning = 3;

Ref<TowerVoManage> running;

}

Ref<TowerVoManage> TowerVoManage::instance() { return running; }

/// Loads the stored choice of heroes and the mount.
void TowerVoManage::OnCreate()
{
    running = *this;
    for (const auto& ride : DataPort::ride->GetUserRides(/*includeSpecial=*/false))
        listRide.push_back(New<TowerRideVO>(ride, ride->equipTower));
    for (const auto& hero : DataPort::pet->GetAllUserPet()) {
        if (!PetPort::IsPetUserHave(*hero))
            continue;
        listPet.push_back(New<TowerPetVO>(hero, hero->positionTower));
        if (hero->positionTower != 0)
            towerFormat[hero->positionTower] = listPet.back();
    }
    DataPort::ride->onValueChanged.Add(*this, &TowerVoManage::ChangeRide);
    DataPort::pet->onValueChanged.Add(*this, &TowerVoManage::ChangePet);
}

TowerVoManage::Pets TowerVoManage::GetListPetPositionVO() const
{
    Pets placed;
    for (const auto& [stand, entry] : towerFormat) {
        placed.push_back(entry);
        entry->positionTower = int32_t(placed.size());
    }
    return placed;
}

TowerVoManage::Pets TowerVoManage::GetPetAll(int32_t career) const
{
    Pets found = listPet;
    std::erase_if(found, [career](const auto& entry) { return career != 0 && entry->pvo->BasePet()->career != career; });
    std::ranges::stable_sort(
        found, std::greater(), [](const auto& entry) { return std::pair(entry->pvo->blood > 0, entry->pvo->FightPower()); });
    return found;
}

Ptr<TowerRideVO> TowerVoManage::GetRideFormat() const
{
    const auto found = std::ranges::find_if(listRide, &TowerRideVO::positionTower, [](const auto& entry) { return *entry; });
    return found == listRide.end() ? nullptr : *found;
}

void TowerVoManage::setPetFormatUpDown(const Ptr<TowerPetVO>& entry)
{
    if (entry->pvo->IsRole())
        return above::notices->Say(Language::Get(27041)); // "The main character always comes along."
    if (std::erase_if(towerFormat, [&](const auto& placed) { return placed.second == entry; }) > 0) {
        entry->positionTower = 0;
        return onPetValueChanged();
    }
    int32_t free = 1;
    while (towerFormat.contains(free))
        ++free;
    if (free > stands || (free > openFromTheBeginning && DataPort::user->Lv() < PetPort::FormationPosOpenLv(free)))
        return above::notices->Say(Language::Get(27042, { std::to_string(free - 1) })); // "There is room for # heroes."
    entry->positionTower = free;
    towerFormat[free] = entry;
    onPetValueChanged();
}

void TowerVoManage::setRideFormatUpDown(const Ptr<TowerRideVO>& entry)
{
    const bool isTaken = !entry->positionTower;
    for (const auto& each : listRide)
        each->positionTower = isTaken && each == entry;
    onRideValueChanged();
}

}
