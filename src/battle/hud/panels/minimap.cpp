#include "battle/hud/panels/minimap.h"

#include "battle/fighter/character.h"
#include "battle/flow/ingamemanager.h"
#include "core/constutility.h"
#include "data/fights/fightrolevo.h"
#include "platform/ui/templates.h"
#include "platform/vectors.h"
#include "platform/world.h"

DESCRIBE(M::Battle::MiniMapAnchor, size)
DESCRIBE(M::Battle::MiniMapIcon, img, rImg)
DESCRIBE(M::Battle::MiniMapItem, iconType, autoCreate)
DESCRIBE(M::Battle::MiniMapManager, map, iconRoot, mapImg)

namespace M::Battle {

namespace {

/// The kinds of markers: name, picture, size, and whether the marker moves and turns with its object.
constexpr IconData kinds[] {
    { "player", "battle/mapplayer", 20, true, true },
    { "friend", "battle/mapfriend", 12, true, false },
    { "enemy", "battle/mapenemy", 12, true, false },
    { "boss", "battle/mapboss", 22, true, false },
    { "blue", "battle/mapfriend", 20, true, false },
    { "red", "battle/mapenemy", 24, true, false },
};

/// Whether a player of the room owns this fighter. Its marker then shows a face, so that the players can be told apart.
bool IsPlayersHero(const Character& fighter) { return fighter.netOwnerID() > 0 && fighter.fightRoleVo(); }

/// Returns the axes of an object in world space.
glm::mat3 Axes(const Transform& place) { return glm::mat3(place.Matrix()); }

}

glm::vec2 MiniMapAnchor::GetNormallizedPosition(const glm::vec3& point) const
{
    if (size.x <= 0 || size.y <= 0)
        return glm::vec2(0);
    const glm::vec3 local = glm::inverse(Axes(*transform)) * (point - transform->WorldPosition());
    return { local.x / size.x, local.z / size.y };
}

float MiniMapAnchor::GetRelativeAngle(const glm::vec3& way) const
{
    const glm::vec3 local = glm::inverse(Axes(*transform)) * way;
    return glm::degrees(std::atan2(-local.x, local.z));
}

void MiniMapIcon::Init(const IconData& kind, const Ref<MiniMapItem>& marked, const std::string& texture)
{
    data = &kind;
    item = marked;
    img->src = kind.icon;
    img->size = kind.size;
    rImg->src = texture;
    rImg->Shown(!texture.empty());
}

bool MiniMapItem::IsDead() const
{
    const Ref<Character> fighter = object->Find<Character>();
    return fighter && fighter->IsDied();
}

void MiniMapItem::OnStart()
{
    if (autoCreate && MiniMapManager::IsValid())
        MiniMapManager::I()->CreateIcon(iconType, object);
}

void MiniMapManager::OnStart() { ShowScene(); }

void MiniMapManager::ShowScene()
{
    const std::vector<Ref<GameObject>> anchors = world.FindTagged("MiniAnchor");
    anchorPoint_ = anchors.empty() ? nullptr : anchors.front()->Find<MiniMapAnchor>();
    map->Shown(bool(anchorPoint_)); // not every scene has one
    if (InGameManager::IsValid())
        mapImg->src = "sprites/minimaps/map" + InGameManager::I()->currentSceneName;
}

bool MiniMapManager::CreateIcon(std::string_view type, const Ref<GameObject>& marked, const std::string& texture)
{
    const auto* kind = std::ranges::find(kinds, type, &IconData::type);
    if (kind == std::end(kinds) || !marked || !anchorPoint_)
        return false;
    Ref<MiniMapItem> item = marked->Find<MiniMapItem>();
    if (!item)
        item = marked->Add<MiniMapItem>();
    Ref<MiniMapIcon> icon;
    if (iconStored_.empty()) {
        icon = templates.Make<MiniMapIcon>("MiniMapIcon", *iconRoot);
    } else {
        icon = iconStored_.back();
        iconStored_.pop_back();
    }
    icon->object->Active(true);
    icon->object->Find<Widget>()->turn = 0;
    icon->Init(*kind, item, texture);
    iconUse_.push_back(icon);
    SetPosition(*icon);
    SetRotate(*icon);
    return true;
}

/// Moves the icon to the position of its object on the map. The anchor's z axis points up on the map, and its x axis to the left.
void MiniMapManager::SetPosition(const MiniMapIcon& icon) const
{
    const glm::vec2 place = anchorPoint_->GetNormallizedPosition(icon.item->transform->WorldPosition());
    const layout::Rect& map = iconRoot->Place();
    const float half = icon.data->size / 2;
    icon.object->Find<Widget>()->shift = { (1 - place.x) * map.w - half, (1 - place.y) * map.h - half };
}

/// Turns a marker like its object, if this kind of marker turns.
void MiniMapManager::SetRotate(const MiniMapIcon& icon) const
{
    if (icon.data->updateRotation)
        icon.object->Find<Widget>()->turn = anchorPoint_->GetRelativeAngle(Axes(*icon.item->transform) * vectors::forward);
}

/// Adds markers for all living fighters on the field who have none yet.
void MiniMapManager::MarkFighters()
{
    const InGameManager& battle = *InGameManager::I();
    const auto mark = [this](const Ref<Character>& fighter, std::string_view type) {
        if (!fighter || fighter->IsDied() || !fighter->object->ActiveInScene())
            return;
        const auto isOf = [&fighter](const Ref<MiniMapIcon>& icon) { return icon->item && icon->item->object == fighter->object; };
        if (std::ranges::any_of(iconUse_, isOf))
            return;
        if (!IsPlayersHero(*fighter))
            CreateIcon(type, fighter->object);
        else
            CreateIcon(fighter->m_stageObjectTag == BaseClass::StageObjectTag::Opponent ? "red" : "blue", fighter->object,
                "icon/head/" + fighter->fightRoleVo()->urlPic);
    };
    mark(battle.player, "player");
    mark(battle.lieutenantPlayer, "friend");
    for (const Ref<Character>& enemy : battle.enemyList)
        mark(enemy, enemy && enemy->object->tag == ConstUtility::TagBoss ? "boss" : "enemy");
    for (const Ref<Character>& opponent : battle.opponentList)
        mark(opponent, "enemy");
    for (const Ref<Character>& other : battle.allList) {
        if (other && other->Tag() == BaseClass::StageObjectTag::Opponent) // such as those whom a boss has called
            mark(other, "enemy");
        else if (other && (IsPlayersHero(*other) || other->Tag() == BaseClass::StageObjectTag::Friend))
            mark(other, "friend");
    }
}

/// Moves the icons with their objects, and keeps those of dead ones for reuse.
void MiniMapManager::OnAfterFrame()
{
    if (!anchorPoint_ && map->Shown()) // the battle has moved on to its next scene
        ShowScene();
    if (!anchorPoint_ || !InGameManager::IsValid() || iconRoot->Place().w <= 0) // the widget's size isn't known in the first frame
        return;
    MarkFighters();
    for (size_t i = iconUse_.size(); i-- > 0;) {
        const Ref<MiniMapIcon> icon = iconUse_[i];
        if (icon->item && !icon->item->IsDead() && icon->item->object->ActiveInScene()) {
            if (icon->data->updatePosition)
                SetPosition(*icon);
            SetRotate(*icon);
            continue;
        }
        icon->item = nullptr;
        icon->object->Active(false);
        iconStored_.push_back(icon);
        iconUse_.erase(iconUse_.begin() + ptrdiff_t(i));
    }
}

}
