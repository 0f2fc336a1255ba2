#pragma once

#include "platform/ui/widgets.h"

class FollowObjDrag;
class FollowObjRes;
class FollowObjTarget;

/// What a screen hears while the player drags icons of one group onto slots. It sends the requests; the icons only move.
struct FollowObjVoSetting {
    using Res = Ref<FollowObjRes>;

    std::function<void(Ref<FollowObjDrag> source, Res icon)> onNewRes; // pulled out of a list
    std::function<void(Res)> onBeginDragRes;
    std::function<void(Ref<FollowObjTarget> from, Res)> onPutRes; // on an empty slot; from none if it is new
    std::function<void(Res from, Res to)> onReplaceRes; // on an icon that was there
    std::function<void(Res)> onRemoveRes; // off its slot, and onto none
    std::function<void(Res, bool isForced)> onCancelRes; // refused, or dropped where it was
    std::function<void(Res)> onClickRes;
    std::function<void(Res, Ref<FollowObjTarget>)> onMoveCurrentTraget; // the slot below it now, or none

    Ref<GameObject> canvas; // where icons are while they are dragged; none: the main canvas
    bool UseCollision = false; // tell what lies below while dragging
    bool isProcessing = false;
};

/// The groups there are, by number. A screen registers its groups while it shows.
class FollowObjVo {
public:
    static void AddSetting(int32_t tag, Ptr<FollowObjVoSetting> setting);
    /// For good: its handlers go, too.
    static void RemoveSetting(int32_t tag);
    /// Until the next showing.
    static void RemoveSettingKey(int32_t tag);
    /// An icon of the group is being dragged.
    static void SetProcessing(int32_t tag, bool processing);
    static bool IsProcessing(int32_t tag);
    /// None when the group isn't registered.
    static Ptr<FollowObjVoSetting> Find(int32_t tag);
};

/// A slot for icons: `<FollowObjTarget id="slots" index="1" group="2" w="80" h="80"/>`.
class FollowObjTarget : public Box {
public:
    /// All slots, in the order they started.
    static const std::vector<Ref<FollowObjTarget>>& listTarget();
    /// The nearest slot that takes this icon where it is now, or none.
    static Ref<FollowObjTarget> Under(const FollowObjRes& icon);

    void SetCurrentRes(Ref<FollowObjRes> icon);
    /// As templates write it: group="2".
    int32_t Group() const { return tag; }
    void Group(int32_t group) { tag = group; }

    int32_t index = 0, tag = 0;
    bool isChangeDirect = true; // an icon from another slot changes places with the one here
    Ref<FollowObjRes> curRes;

private:
    void OnStart() override;
    void OnDestroy() override;
    bool Refuses(const Ref<FollowObjRes>& icon) const;
    void Replace(const Ref<FollowObjRes>& icon);
};

/// An icon that can be dragged from slot to slot, or off them.
class FollowObjRes : public Box {
public:
    /// Ties it to a slot, or to none. With `breakTargetRes` the old slot forgets it.
    void SetTarget(Ref<FollowObjTarget> target, bool breakTargetRes = true);
    /// Back to the middle of its slot.
    void GoHome();
    void MoveTo(glm::vec2 at);
    void TellBelow();
    /// Where it is held; the next layout puts it there.
    glm::vec2 Middle() const { return middle_; }
    /// As templates write it: group="2".
    int32_t Group() const { return tag; }
    void Group(int32_t group) { tag = group; }

    int32_t tag = 0;
    float distCheck = 100; // how near a slot must be
    bool canChange = true; // otherwise it stays on its slot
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

/// An entry of a list out of which an icon can be pulled. Pulls in other directions scroll the list.
class FollowObjDrag : public Box {
public:
    std::string newObjResources; // the icon's template
    int32_t tagCurr = -1; // the icon's group; -1: the template's
    bool dragEnable = true;
    glm::vec2 dragOffset { 0 };
    float dragThreshold = 0;
    MoveDirection dragOrient = MoveDirection::None;
    Ref<FollowObjRes> newObj;

protected:
    bool TakesPress() const override { return true; }
    bool TakesDrag(glm::vec2 way) const override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override;

private:
    void OnDisable() override;
};

/// Takes its object to another one at a steady speed, and tells when it is there.
class FlyingObject : public Component {
public:
    void Fly(Ref<GameObject> target, float speed, float minDistance, std::function<void()> onFlyingEnd = {});

    bool objectDestroy = true; // on arrival

private:
    void OnFrame() override;
    glm::vec3 Way() const;

    Ref<GameObject> target_;
    float speed_ = 0, minDistance_ = 1;
    std::function<void()> onFlyingEnd_;
};
