#pragma once

#include "core/managers.h"
#include "platform/ui/widgets.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace M::Battle {

class Character;
class MiniMapItem;

/// One kind of mark on the small map.
struct IconData {
    std::string_view type; // its name
    const char* icon;
    float size;
    bool updatePosition, updateRotation; // with whom it marks
};

/// Ties the small map to a scene: it shows a rectangle of that size from here along this object's x and z axes.
class MiniMapAnchor : public Component {
public:
    /// Where a point lies in the rectangle: 0 to 1 along each axis.
    glm::vec2 GetNormallizedPosition(const glm::vec3& point) const;
    /// Degrees from this object's z axis to that way, clockwise as seen from above.
    float GetRelativeAngle(const glm::vec3& way) const;

    glm::vec2 size { 1 };
};

/// One mark on the small map.
class MiniMapIcon : public Component {
public:
    void Init(const IconData& kind, const Ref<MiniMapItem>& item, const std::string& texture);

    const IconData* data = nullptr;
    Ref<MiniMapItem> item;

private:
    Ref<Image> img, rImg;
};

/// Something that the small map shows. With `autoCreate` it asks for its mark itself.
class MiniMapItem : public Component {
public:
    bool IsDead() const;

    std::string iconType;
    bool autoCreate = false;

private:
    void OnStart() override;
};

/// The small map in a corner of a battle: the ground, and everybody on it.
class MiniMapManager : public BaseISingleton<MiniMapManager> {
public:
    /// Kinds: "player", "friend", "enemy", "boss", "blue" and "red". False when there is nothing to mark it on. With a picture the mark is
    /// a portrait.
    bool CreateIcon(std::string_view type, const Ref<GameObject>& marked, const std::string& texture = "");

private:
    void OnStart() override;
    void OnAfterFrame() override;
    /// The map of the present scene.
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
