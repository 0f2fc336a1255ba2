#pragma once

#include "ui/common/persons/dressupcontroller.h"

#include "data/tables/fwd.h"
#include "platform/audio/mixer.h"

class PersonName;
class RidingAPetModel;
struct User_pet;

/// A hero, a main role, another player or an enemy as it stands in the town and in screens: its figure with what it wears and rides,
/// what it does, and what is written over its head. Battles have figures of their own, but dress them by the same tables.
///
///     const Ref<PersonModel> person = PersonModel::CreatePersonModel(hero, object);
///     person->SetAction(PersonModel::WIN);
///
/// Whoever makes one places it.
class PersonModel : public Component {
public:
    static constexpr auto RUN = "Run", C0 = "Idle", C1 = "Run", C2 = "Attack1", C3 = "Attack2", C4 = "KnockDown2", IDLE = "Idle",
                          IDLE2 = "Idle2", WIN = "Win", START = "Start_UI";

    // Makers. `loadIds` names a model: "Male", or "Male_3" in its third phase of growth. "0" and "" are no mount. They return null
    // for an unknown model.

    /// For screens, with the mount only if it isn't for one (`isUI`).
    static Ref<PersonModel> CreatePersonModel(
        const Ptr<User_pet>& userPet, Ref<GameObject> layer, bool isUI = true, bool isShowRide = false);
    static Ref<PersonModel> CreatePersonModel(const std::string& loadIds, const std::string& loadRideId, Ref<GameObject> layer,
        bool isUI = true, bool isToArray = true, int32_t career = -1);
    /// For the town, or for screens that show figures as they walk there.
    static Ref<PersonModel> CreatePersonModelWalk(const Ptr<User_pet>& userPet, Ref<GameObject> layer, bool isShowRide = true);
    static Ref<PersonModel> CreatePersonModelWalk(
        const std::string& loadIds, const std::string& loadRideId, Ref<GameObject> layer, int32_t career = -1);
    static Ref<PersonModel> CreateEnemyPersonModel(const std::string& loadIds, Ref<GameObject> layer, int32_t career = -1);
    /// Destroys the models of other players and of the crowd in town.
    static void DeleteRemotes();

    /// 1 for "Male" and 2 for "Girl". Anything else is an error in the log, and 1.
    static int32_t getRoleId(std::string_view role);
    /// "Male" for 1 and "Girl" for 2.
    static std::string getRoleUrl(int32_t roleId) { return roleId == 1 ? "Male" : roleId == 2 ? "Girl" : ""; }
    static std::string getRolePic(int32_t roleId) { return getRoleUrl(roleId); }

    /// The hero that it shows, which may change. It puts on what the hero wears.
    const Ptr<User_pet>& UserPet() const { return userPet_; }
    void UserPet(Ptr<User_pet> hero);
    const Ptr<Base_pet>& getBasePet() const { return basePet_; }
    /// The career that decides how it strikes: the hero's, or the one that was given.
    int32_t career() const;
    void career(int32_t value) { career_ = value; }

    // What it does

    /// Plays an action, or the clip of that name. One that plays already goes on, unless `isAction` is true. The callback is called in
    /// each frame of the last tenth of the action, until another one begins; without a callback, none is called.
    using AnimationCompleted = std::function<void(Ref<PersonModel>)>;
    void SetAction(const std::string& action = IDLE, bool isAction = false, AnimationCompleted AnimationComplete = {}, int32_t career = -1);
    void SetModelAnimationComplete(AnimationCompleted complete) { AnimationComplete_ = std::move(complete); }
    const std::string& CurrentAction() const { return curAction_; }
    /// How long the action takes that plays now.
    float ActionSeconds() const;
    /// Shows that it finds its way by itself.
    void SetShowAutoMove(bool isShown);
    /// Ends its walk through the town.
    void SetStopMove();

    // What it wears

    /// The costumes with these ids, or without any those of its hero.
    void SetBodyDress(std::string_view listDress = "");
    /// Nothing but its own clothes.
    void SetBodyDressUI() { bodyPart.revertDressAll(); }
    /// Another player's costumes, by the names of their models.
    void ChangeDressModel(std::string_view dress);
    /// Tries a costume or a weapon on. Null takes all off.
    void SetShowDress(const Ptr<Base_dress>& baseDress);
    void SetShowEquip(const Ptr<Base_equip>& baseEquip);
    /// Takes one part off.
    void SetShowDress(int32_t part) { bodyPart.revertDressOne(part); }
    const std::string& GetBodyPartEquipUrl() const { return bodyPart.InitEquipUrl; }
    void SetBodyPartEquipUrl(std::string url) { bodyPart.InitEquipUrl = std::move(url); }

    // What it rides

    /// Puts the figure on a mount, which becomes a part of it; null takes it off.
    void SetMounts(Ref<RidingAPetModel> mounts);
    /// Loads another mount; of several calls the last one counts. Calls back when it sits on the mount.
    void ChangeRideModel(const std::string& loadId, std::function<void()> onComplete = {});
    const Ref<RidingAPetModel>& PersonRiding() const { return personRiding_; }
    bool isUpRide() const { return bool(personRiding_); }
    /// How fast its mount runs through the town, or 0 on foot.
    float MoveSpeed() const;

    // What is written over its head, in town

    void SetPersonTopProperty(const std::string& name, int32_t uid);
    void SetPersonTtile(const std::string& titleId);
    void SetTopProShowHide(bool isShown);
    glm::vec3 GetTopProPosition() const { return body_->Top(); }

    void PlayPetWinSound();
    void StopPetWinSound();

    M::MountPoints::DressUpController bodyPart;
    bool isUI = true; // it stands in a screen
    int32_t UID = 0; // of its player
    bool stopRecordLocation = false;
    glm::vec3 lastLeavePosition { 0 }; // where it stood in the last frame
    glm::quat lastLeaveRotation { 1, 0, 0, 0 };

private:
    static Ref<PersonModel> Create(Ref<GameObject> layer, const std::string& name);
    static Ref<PersonModel> CreateById(const std::string& modelId, const std::string& loadIds, Ref<GameObject> layer, int32_t career);

    void OnCreate() override;
    void OnEnable() override { SetAction(IDLE, true, {}, career()); }
    void OnFrame() override;
    void OnAfterFrame() override;
    void OnDestroy() override { StopPetWinSound(); }

    std::string ClipOf(std::string_view action, int32_t career) const;

    Ref<stage::Body> body_;
    Ref<PersonName> topPro_;
    Ptr<User_pet> userPet_;
    Ptr<Base_pet> basePet_;
    Ref<RidingAPetModel> personRiding_;
    int32_t career_ = -1, actCareer_ = -1; // given, and of the last action
    int32_t rideRequest_ = 0; // the last mount that was asked for
    std::string curAction_, clip_;
    AnimationCompleted AnimationComplete_;
    audio::Voice voice_ = 0;
};
