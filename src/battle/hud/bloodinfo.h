#pragma once

#include "battle/hud/worldpointtorectanglecontroller.h"

class Bar;
class Label;

namespace M {

struct CharacterInfo;

namespace Battle {

class BattleStageObject;
class Character;

/// Where a fighter's life and name are shown: on a panel at the border of the screen, in the large bar of a boss, or over the fighter's
/// head.
enum class LifePlace : uint8_t { Panel, LargeBar, OverHead };
LifePlace PlaceOfLife(const Character& fighter);

namespace Common {

/// Interface of a fighter's life bar. An implementation may be invisible.
class IBloodInfo {
public:
    virtual ~IBloodInfo() = default;
    virtual Ref<BattleStageObject> Owner() const = 0;
    /// Called when the fighter doesn't need the bar any more. Returns it to its pool.
    virtual void Despawn() = 0;
};

/// Base class of all life bars: stores the fighter, and returns the bar to the pool "InGamePool".
class BaseBloodInfo : public M::Common::WorldPointToRectangleController, public IBloodInfo {
public:
    Ref<BattleStageObject> Owner() const override;
    void Despawn() override;
    /// Assigns the bar to a fighter. It follows `worldTr` or, if that is null, the fighter's head.
    virtual void SetFollowTransform(const Ref<Character>& owner, const Ref<Widget>& parent, const Ref<Transform>& worldTr);

    std::string overrideOwnerName; // replaces the fighter's own name
    Ref<BaseBloodInfo> name; // the name over the fighter's head, if the bar itself is elsewhere; removed together with the bar

protected:
    virtual void OnGetHit(CharacterInfo& from, CharacterInfo& to);
    bool Follow(glm::vec3& point) override;
    /// Ends the connection to the fighter, and removes the separate name if there is one.
    void Release();
    void OnDisable() override;

    Ref<Character> _owner;
    bool isShow = false; // true: the bar must be shown at its next update
    bool isDestroy = false; // true: fades out and then returns to the pool
};

}

namespace Controller {

/// The life bar over a fighter's head. It appears when the fighter is hit, and disappears after some seconds without a hit.
class BloodInfoController : public Common::BaseBloodInfo {
public:
    void SetFollowTransform(const Ref<Character>& owner, const Ref<Widget>& parent, const Ref<Transform>& worldTr) override;
    void UpdatePosition() override;

    float fadeInTime = 0.5f, fadeOutTime = 0.5f;
    float duration = 5; // seconds that it stays after the last hit
    bool alwaysShow = false;

protected:
    virtual void UpdateName() { }
    /// Returns the part that fades in and out.
    virtual Widget& Faded() const { return Own(); }
    void ShowUI();
    void HideUI();

    Ref<Bar> hpSlider;

private:
    void UpdateOwner();
    void FadeTo(float alpha, float seconds);
    void EndPhase();
    void Hide();
    void Return();

    bool isInShow_ = false;
    double showTime_ = 0;
};

/// The life bar over the head of an enemy commander or of the player's lieutenant. Only the bar disappears some seconds after a hit; the
/// name stays visible.
class LieutenantGeneralBloodInfoController : public BloodInfoController {
private:
    void UpdateName() override;
    Widget& Faded() const override;

    Ref<Label> textName;
};

/// Shows only the name of a fighter, over its head.
class FighterNameController : public Common::BaseBloodInfo {
public:
    void UpdatePosition() override;

private:
    Ref<Label> nameText;
};

}

}

}
