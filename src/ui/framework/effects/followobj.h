#pragma once

#include "platform/ui/widgets.h"

class ScrollView;

class FollowObjDrag;
class FollowObjRes;
class FollowObjTarget;

/// The callbacks of a screen on which the player drags icons of one group onto slots. The screen sends the requests; this code
/// only moves the icons.
struct FollowObjVoSetting {
    using Res = Ref<FollowObjRes>;

    std::function<void(Ref<FollowObjDrag> source, Res icon)> onNewRes; // called when an icon was dragged out of a list
    std::function<void(Res)> onBeginDragRes;
    // called when an icon was dropped on an empty slot; `from` is its old slot, or null if the icon is new
    std::function<void(Ref<FollowObjTarget> from, Res)> onPutRes;
    std::function<void(Res from, Res to)> onReplaceRes; // called when an icon was dropped on another one
    std::function<void(Res)> onRemoveRes; // called when an icon was dropped outside of all slots
    std::function<void(Res, bool isForced)> onCancelRes; // called when an icon was refused, or dropped on its old slot
    std::function<void(Res)> onClickRes;
    std::function<void(Res, Ref<FollowObjTarget>)> onMoveCurrentTraget; // called when another slot is below the icon, or null for none

    Ref<GameObject> canvas; // parent of icons while they are dragged; null: the main canvas
    bool UseCollision = false; // whether onMoveCurrentTraget is called while an icon is dragged
    bool isProcessing = false;
};

/// Stores all groups by number. A screen registers its groups while it is shown.
class FollowObjVo {
public:
    static void AddSetting(int32_t tag, Ptr<FollowObjVoSetting> setting);
    /// Removes a group and its callbacks.
    static void RemoveSetting(int32_t tag);
    /// Removes a group until its screen is shown again.
    static void RemoveSettingKey(int32_t tag);
    /// Sets whether an icon of the group is being dragged.
    static void SetProcessing(int32_t tag, bool processing);
    static bool IsProcessing(int32_t tag);
    /// Returns a group, or null if it isn't registered.
    static Ptr<FollowObjVoSetting> Find(int32_t tag);
};

/// A slot for icons: `<FollowObjTarget id="slots" index="1" group="2" w="80" h="80"/>`.
class FollowObjTarget : public Box {
public:
    /// Returns all slots, in the order they were started.
    static const std::vector<Ref<FollowObjTarget>>& listTarget();
    /// Returns the nearest slot within reach that accepts this icon, or null.
    static Ref<FollowObjTarget> Under(const FollowObjRes& icon);

    /// Handles an icon that was dropped on this slot.
    void SetCurrentRes(Ref<FollowObjRes> icon);
    /// The group number as a template property: group="2".
    int32_t Group() const { return tag; }
    void Group(int32_t group) { tag = group; }

    int32_t index = 0, tag = 0;
    bool isChangeDirect = true; // an icon from another slot is exchanged with the one here
    Ref<FollowObjRes> curRes;

private:
    void OnStart() override;
    void OnDestroy() override;
    bool Refuses(const Ref<FollowObjRes>& icon) const;
    void Replace(const Ref<FollowObjRes>& icon);
};

/// An icon that can be dragged from one slot to another or away from them.
class FollowObjRes : public Box {
public:
    /// Assigns the icon to a slot, or to none if `target` is null. With `breakTargetRes` the old slot forgets it.
    void SetTarget(Ref<FollowObjTarget> target, bool breakTargetRes = true);
    /// Moves the icon back to the centre of its slot. An icon without a slot is destroyed.
    void GoHome();
    void MoveTo(glm::vec2 at);
    /// Calls onMoveCurrentTraget if another slot than before is below the icon.
    void TellBelow();
    /// Returns the centre of the icon, which the next layout uses.
    glm::vec2 Middle() const { return middle_; }
    /// The group number as a template property: group="2".
    int32_t Group() const { return tag; }
    void Group(int32_t group) { tag = group; }

    int32_t tag = 0;
    float distCheck = 100; // maximum distance to a slot
    bool canChange = true; // if false, it can't leave its slot
    bool dragEnable = true;
    glm::vec2 dragOffset { 0 };
    Ref<FollowObjTarget> curTarget;
    Ref<FollowObjDrag> fromDrag;
    std::function<void()> DestoryCB;

protected:
    friend class FollowObjDrag;

    bool TakesPress() const override { return true; }
    bool TakesDrag(glm::vec2) const override { return dragEnable; }
    void OnClick(const Touch&) override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override;

private:
    void OnDisable() override;
    void OnDestroy() override;
    void Lift(glm::vec2 at);
    void Drop();
    void StopTelling();

    Ref<FollowObjTarget> below_;
    glm::vec2 middle_ { 0 };
    bool isDragging_ = false;
};

enum class MoveDirection : int32_t { Left, Up, Right, Down, None };

/// An entry of a list, from which an icon can be dragged. Drags in the list's own direction scroll it.
class FollowObjDrag : public Box {
public:
    std::string newObjResources; // the icon's template
    int32_t tagCurr = -1; // the icon's group, or -1 for that of its template
    bool dragEnable = true;
    glm::vec2 dragOffset { 0 };
    // the distance after which a drag begins; in a list that scrolls across `dragOrient`, it must be larger than Ui::DragFrom
    float dragThreshold = 0;
    MoveDirection dragOrient = MoveDirection::None;
    Ref<FollowObjRes> newObj;

protected:
    bool TakesPress() const override { return true; }
    bool TakesDrag(glm::vec2 way) const override;
    void OnUp(const Touch& touch) override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override;

private:
    void OnDisable() override;
    void Watch(Touch touch);
    void StopWatching();

    Ref<ScrollView> list_;
};

/// Moves its object to another one at constant speed and sends a signal when it arrives.
class FlyingObject : public Component {
public:
    void Fly(Ref<GameObject> target, float speed, float minDistance, std::function<void()> onFlyingEnd = {});

    bool objectDestroy = true; // destroy the object on arrival

private:
    void OnFrame() override;
    glm::vec3 Way() const;

    Ref<GameObject> target_;
    float speed_ = 0, minDistance_ = 1;
    std::function<void()> onFlyingEnd_;
};
