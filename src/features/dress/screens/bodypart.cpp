#include "features/dress/screens/bodypart.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/dress/port.h"
#include "data/dress/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "platform/values/utf8.h"

#include <fmt/format.h>

DESCRIBE(BodyPart)
DESCRIBE(BodyPartView, figure)

namespace {

/// Which part of the figure an image belongs to, and which of the costume's pictures it shows.
struct PiecePlace {
    const char *image, *picture;
    DressTable::Part part;
};

constexpr PiecePlace places[] { { "head", "head", DressTable::Head }, { "head2", "head2", DressTable::Head },
    { "Hair_1", "Hair_1", DressTable::Head }, { "body", "body", DressTable::Body }, { "leg_left", "leg_left", DressTable::Body },
    { "leg_right", "leg_right", DressTable::Body }, { "arm_left", "arm_left", DressTable::Body },
    { "arm_left2", "arm_left2", DressTable::Body }, { "arm_right", "arm_right", DressTable::Body },
    { "arm_right2", "arm_right2", DressTable::Body }, { "hand_left", "hand_left", DressTable::Body },
    { "hand_right", "hand_right", DressTable::Body }, { "cloakup", "cloakup", DressTable::Body },
    { "cloakdown", "cloakdown", DressTable::Body }, { "cloakLeft", "cloakLR", DressTable::Body },
    { "cloakRight", "cloakLR", DressTable::Body }, { "cloakMiddle", "cloakMiddle", DressTable::Body },
    { "skirtFront", "skirtFront", DressTable::Body }, { "skirtBehind", "skirtBehind", DressTable::Body },
    { "skirtBehindR", "skirtBehind_R", DressTable::Body }, { "skirtBehindL", "skirtBehind_L", DressTable::Body },
    { "skirtBehind_2", "skirtBehind_2", DressTable::Body }, { "skirtBehind_L_2", "skirtBehind_L_2", DressTable::Body },
    { "skirtBehind_R_2", "skirtBehind_R_2", DressTable::Body }, { "R_Shoulder_2", "R_Shoulder_2", DressTable::Body },
    { "L_Shoulder_2", "L_Shoulder_2", DressTable::Body }, { "wingR", "wings", DressTable::Back }, { "wingL", "wings", DressTable::Back },
    { "back", "back", DressTable::Back }, { "weaponR", "weaponR", DressTable::Weapon }, { "weaponL", "weaponL", DressTable::Weapon },
    { "weaponL2", "weaponL2", DressTable::Weapon }, { "weaponLDown", "weaponL", DressTable::Weapon },
    { "Z_Weapon_4", "Z_Weapon_4", DressTable::Weapon } };

/// Returns the name of the pack with the pictures of a costume.
std::string PackOf(std::string_view dress) { return "icon/dressrole/" + values::Lower(dress); }

}

void BodyPart::OnCreate()
{
    for (const auto& image : object->FindAll<Image>(Look::Everywhere))
        pieces_[image->object->name] = { image, image->src, image->tint };
    UpdateSpriteRenderer();
}

void BodyPart::changeDress(const DressTable& dressD, bool _isDressShop)
{
    if (!pieces_.contains("body"))
        return;
    dressDCache = dressD;
    for (int32_t part = DressTable::Head; part <= DressTable::Weapon; ++part) {
        if (!dressDCache[part].empty())
            change(part, dressDCache[part]);
        else if (!_isDressShop)
            revertDressOne(part);
    }
}

void BodyPart::revertDressOne(int32_t _part)
{
    if (!pieces_.contains("body") || _part < DressTable::Head || _part > DressTable::Weapon)
        return;
    dressDCache[_part].clear();
    if (!initEquipUrl.empty())
        return change(_part, initEquipUrl);
    for (const PiecePlace& place : places)
        if (const auto piece = pieces_.find(place.image); place.part == _part && piece != pieces_.end()) {
            piece->second.image->src = piece->second.own;
            piece->second.image->tint = piece->second.ownTint;
        }
    UpdateSpriteRenderer();
}

void BodyPart::revertDressAll()
{
    for (int32_t part = DressTable::Head; part <= DressTable::Weapon; ++part)
        revertDressOne(part);
}

void BodyPart::changeDressFight(const User_pet& _userPet)
{
    const int32_t phase = _userPet.curPhase();
    initEquipUrl = phase > 1 ? fmt::format("{}_{}", _userPet.BasePet()->urlSwf, phase) : "";
    changeDress(DressTable::Of(_userPet), /*_isDressShop=*/false);
}

/// Loads the pictures of a costume, then shows them on one part of the figure.
void BodyPart::change(int32_t part, const std::string& _dressUrl)
{
    AppLoad::LoadAsset(PackOf(_dressUrl), std::to_string(object->Id()), [self = Ref<BodyPart>(*this), part, _dressUrl] {
        if (self)
            self->ShowPictures(part, _dressUrl);
    });
    AssetBundleTrack::GetOrAddBundleTrack(object, std::to_string(object->Id()));
}

/// Shows the pictures of a costume after they were loaded. If the figure has another costume by then, they are ignored. Costumes without
/// pictures are drawn by the theme, in the colour of their quality.
void BodyPart::ShowPictures(int32_t part, const std::string& _dressUrl)
{
    if ((dressDCache[part].empty() ? initEquipUrl : dressDCache[part]) != _dressUrl)
        return;
    const auto row = DataPort::dress->ListBaseDress.First([&](const Base_dress& each) { return each.urlswf == _dressUrl; });
    for (const PiecePlace& place : places) {
        const auto piece = pieces_.find(place.image);
        if (place.part != part || piece == pieces_.end())
            continue;
        const auto& [image, own, ownTint] = piece->second;
        const auto sprite = LoadManager::GetBundleAsset<Sprite>(PackOf(_dressUrl), place.picture);
        const bool isOwn = !row || (place.image == std::string_view("head2") && dressDCache[part].empty());
        image->src = sprite ? sprite->src : isOwn ? own : fmt::format("doll/doll{}", place.picture);
        image->tint = isOwn ? ownTint : theme::Color::Read(fmt::format("q{}", row->quality));
    }
    UpdateSpriteRenderer();
}

void BodyPart::UpdateSpriteRenderer()
{
    for (const auto& [name, piece] : pieces_)
        piece.image->Shown(!piece.image->src.empty());
}

void BodyPartView::UpdateUI() { figure->changeDressFight(*data); }
void BodyPartView::UpdateUINull() { figure->changeDressFight(*DataPort::pet->GetRoleMain()); }
