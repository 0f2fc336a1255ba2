#include "data/base/dataport.h"
#include "data/heroes/formationvo.h"
#include "data/heroes/heropetdata.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "platform/values/lists.h"
#include "testing/tourwords.h"

namespace {

int32_t Id(const std::string& text) { return values::Numbers(text).at(0); }

/// Usage: `open HeroSpriteTip hero 1002` with the hero's table row, `open HeroPanel ownhero 1002` with the player's record.
const tour::Kind heroes("hero", [](const std::string& id) { return Any(DataPort::pet->SelectFirstBase(Id(id))); });
/// Usage: `open HeroPet mercenary now`
const tour::Kind mercenaries(
    "mercenary", [](const std::string&) -> Any { return New<HeroPetData>(HeroPetData { .isDespairFormat = true }); });
/// Usage: `open FormationV2 lineup 1`, with the number of a FormationType.
const tour::Kind lineups(
    "lineup", [](const std::string& type) -> Any { return New<FormationV2VO>(FormationV2VO { .type = FormationType(Id(type)) }); });
const tour::Kind ownHeroes("ownhero", [](const std::string& id) { return Any(DataPort::pet->GetUserPetPID(Id(id))); });

}
