#pragma once

#include "core/managers.h"
#include "platform/ui/widgets.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace M::Battle {

class Character;
class MiniMapItem;

/// A kind of marker on the minimap.
struct IconData {
    std::string_view type; // the kind's name
    const char* icon;
    float size;
    bool updatePosition, updateRotation; // whether the marker follows its object
};

/// Defines the part of a scene that the minimap shows: a rectangle that begins at this object and extends along its x and z axes.
class MiniMapAnchor : public Component {
public:
    /// Returns the position of a point in the rectangle, from 0 to 1 along each axis.
    glm::vec2 GetNormallizedPosition(const glm::vec3& point) const;
    /// Returns the angle in degrees between this object's z axis and a direction, clockwise as seen from above.
    float GetRelativeAngle(const glm::vec3& way) const;

    glm::vec2 size { 1 };
};

/// A marker on the minimap.
class MiniMapIcon : public Component {
public:
    void Init(const IconData& kind, const Ref<MiniMapItem>& item, const std::string& texture);

    const IconData* data = nullptr;
    Ref<MiniMapItem> item;

private:
    Ref<Image> img, rImg;
};

/// An object that the minimap shows. With `autoCreate`, it creates its marker at its start.
class MiniMapItem : public Component {
public:
    bool IsDead() const;

    std::string iconType;
    bool autoCreate = false;

private:
    void OnStart() override;
};

/// The minimap in a corner of the screen, with markers for all fighters.
class MiniMapManager : public BaseISingleton<MiniMapManager> {
public:
    /// Adds a marker of type "player", "friend", "enemy", "boss", "blue" or "red". If `texture` is given, it shows that picture, such
    /// as a portrait. Returns false if the type is unknown or the scene has no minimap.
    bool CreateIcon(std::string_view type, const Ref<GameObject>& marked, const std::string& texture = "");

private:
    void OnStart() override;
    void OnAfterFrame() override;
    /// Shows the map of the present scene, if it has one.
    void ShowScene();
    void MarkFighters();
    void SetPosition(const MiniMapIcon& icon) const;
    void SetRotate(const MiniMapIcon& icon) const;

    Ref<Widget> map, iconRoot;
    Ref<Image> mapImg;
    Ref<MiniMapAnchor> anchorPoint_;
    std::vector<Ref<MiniMapIcon>> iconUse_, iconStored_;
};

}
