#include "data/gems-items/records.h"

#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/gems-items/rows.h"
#include "data/heroes/rows.h"

#include <fmt/format.h>

RECORD(User_item) { REQUIRED(Int, id, uid, iid, num); }

RECORD(User_pet_star_item)
{
    KEYS(Int, id, uid, sid, pos);
    KEYS(ParsedInt, refine_lv);
    KEYS(ParsedDouble, add_success);
    KEYS(Bool, isNew);
}

RECORD(User_fetters)
{
    KEYS(ParsedInt, id, uid);
    KEYS(List, fid, lv);
}

namespace {

constexpr int32_t strengthening = 6; // the type of items that strengthen equipment

}

Ptr<Base_item> User_item::BaseItem() const { return iid == 0 ? nullptr : Rows<Base_item>().Find(iid); }

Ptr<User_item> User_item::Copy() const { return New<User_item>(*this); }

bool User_item::IsCanSthrengthen() const { return BaseItem()->type == strengthening; }

int32_t User_item::EquipStrengthenExp() const { return IsCanSthrengthen() ? values::Int(BaseItem()->propertyData().at("exp")) : 0; }

/// Returns the type of equipment for which the item is made, 0 for all types, or -1 if it strengthens none.
int32_t User_item::EquipStrengthenPartType() const { return IsCanSthrengthen() ? values::Int(BaseItem()->propertyData().at("type")) : -1; }

float User_item::EquipStrengthenPartExpEx() const
{
    return IsCanSthrengthen() ? values::ParsedFloat(BaseItem()->propertyData().at("multiple")) : 1;
}

std::string User_item::price() const { return BaseItem()->price; }
std::string User_item::sellValue() const { return fmt::format("i_{}", BaseItem()->id); }

Ptr<Base_pet_star_item> User_pet_star_item::BaseData() const { return Rows<Base_pet_star_item>().Find(sid); }
