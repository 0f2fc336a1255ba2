#pragma once

#include "ui/common/persons/dressupcontroller.h"

#include "data/base/fwdrows.h"
#include "platform/audio/mixer.h"

class PersonName;
class RidingAPetModel;
struct User_pet;

/// The figure of a hero, a main role, another player or an enemy in the town and in screens, with its clothes, its mount, its actions and
/// the name over its head. Battles have figures of their own, but dress them by the same tables.
///
///     const Ref<PersonModel> person = PersonModel::CreatePersonModel(hero, object);
///     person->SetAction(PersonModel::WIN);
///
/// The caller determines its position.
class PersonModel : public Component {
public:
    /// The names of actions. RUN and IDLE are also known as C1 and C0; C2 and C3 are attacks, and in C4 the figure falls.
    static constexpr auto RUN = "Run", C0 = "Idle", C1 = "Run", C2 = "Attack1", C3 = "Attack2", C4 = "KnockDown2", IDLE = "Idle",
                          IDLE2 = "Idle2", WIN = "Win", START = "Start_UI";

    // ---- Creation ----
    //
    // `loadIds` names a model: "Male", or "Male_3" in its third phase of growth. For mounts, "0" and "" mean none. The
    // functions return null for an unknown model.

    /// Creates a figure for a screen. The first function adds the hero's mount only if `isShowRide` is true and `isUI` is false.
    static Ref<PersonModel> CreatePersonModel(
        const Ptr<User_pet>& userPet, Ref<GameObject> layer, bool isUI = true, bool isShowRide = false);
    /// Creates a figure for a screen. `loadIds` consists of the hero's model and its phase, with "_" between them.
    static Ref<PersonModel> CreatePersonModel(const std::string& loadIds, const std::string& loadRideId, Ref<GameObject> layer,
        bool isUI = true, bool isToArray = true, int32_t career = -1);
    /// Creates a figure for the town, or for screens that show figures as they walk there.
    static Ref<PersonModel> CreatePersonModelWalk(const Ptr<User_pet>& userPet, Ref<GameObject> layer, bool isShowRide = true);
    /// Creates the figure of another player or of the crowd in town.
    static Ref<PersonModel> CreatePersonModelWalk(
        const std::string& loadIds, const std::string& loadRideId, Ref<GameObject> layer, int32_t career = -1);
    static Ref<PersonModel> CreateEnemyPersonModel(const std::string& loadIds, Ref<GameObject> layer, int32_t career = -1);
    /// Destroys the figures of other players and of the crowd in town.
    static void DeleteRemotes();

    /// Returns 1 for "Male" and 2 for "Girl". For anything else it logs an error and returns 1.
    static int32_t getRoleId(std::string_view role);
    /// Returns "Male" for 1 and "Girl" for 2.
    static std::string getRoleUrl(int32_t roleId) { return roleId == 1 ? "Male" : roleId == 2 ? "Girl" : ""; }
    static std::string getRolePic(int32_t roleId) { return getRoleUrl(roleId); }

    /// The hero that the figure shows. Setting another one dresses the figure in that hero's clothes.
    const Ptr<User_pet>& UserPet() const { return userPet_; }
    void UserPet(Ptr<User_pet> hero);
    const Ptr<Base_pet>& getBasePet() const { return basePet_; }
    /// The career that determines how the figure attacks: the hero's, or the one that was set.
    int32_t career() const;
    void career(int32_t value) { career_ = value; }

    // ---- Actions ----

    /// Plays an action, or the animation clip with that name. If it is playing already, it continues unless `isAction` is true. The
    /// callback is called in each frame of the last tenth of the action, until another action begins.
    using AnimationCompleted = std::function<void(Ref<PersonModel>)>;
    void SetAction(const std::string& action = IDLE, bool isAction = false, AnimationCompleted AnimationComplete = {}, int32_t career = -1);
    void SetModelAnimationComplete(AnimationCompleted complete) { AnimationComplete_ = std::move(complete); }
    const std::string& CurrentAction() const { return curAction_; }
    /// Returns the length of the present action in seconds.
    float ActionSeconds() const;
    /// Shows or hides the mark for walking automatically.
    void SetShowAutoMove(bool isShown);
    /// Stops the figure's walk through the town, if it is the player's own.
    void SetStopMove();

    // ---- Clothes ----

    /// Puts on the costumes with these ids or, if the text is empty, those of the hero.
    void SetBodyDress(std::string_view listDress = "");
    /// Takes off all costumes, so that the figure is in its own clothes.
    void SetBodyDressUI() { bodyPart.revertDressAll(); }
    /// Puts on another player's costumes, which are given by the names of their models.
    void ChangeDressModel(std::string_view dress);
    /// Shows the figure with a costume or a weapon for a trial. Null takes off everything.
    void SetShowDress(const Ptr<Base_dress>& baseDress);
    void SetShowEquip(const Ptr<Base_equip>& baseEquip);
    /// Takes off one part of the costume.
    void SetShowDress(int32_t part) { bodyPart.revertDressOne(part); }
    const std::string& GetBodyPartEquipUrl() const { return bodyPart.InitEquipUrl; }
    void SetBodyPartEquipUrl(std::string url) { bodyPart.InitEquipUrl = std::move(url); }

    // ---- Mounts ----

    /// Puts the figure on a mount, which becomes a part of it; null takes it off.
    void SetMounts(Ref<RidingAPetModel> mounts);
    /// Loads another mount. If this is called several times, only the last call counts. `onComplete` is called when the figure sits on the
    /// mount.
    void ChangeRideModel(const std::string& loadId, std::function<void()> onComplete = {});
    const Ref<RidingAPetModel>& PersonRiding() const { return personRiding_; }
    bool isUpRide() const { return bool(personRiding_); }
    /// Returns how fast the mount runs through the town, or 0 on foot.
    float MoveSpeed() const;

    // ---- Name and title over the head, in town ----

    /// Shows the name of the figure's player over its head.
    void SetPersonTopProperty(const std::string& name, int32_t uid);
    void SetPersonTtile(const std::string& titleId);
    void SetTopProShowHide(bool isShown);
    glm::vec3 GetTopProPosition() const { return body_->Top(); }

    void PlayPetWinSound();
    void StopPetWinSound();

    M::MountPoints::DressUpController bodyPart;
    bool isUI = true; // whether the figure is in a screen, not in the town
    int32_t UID = 0; // the uid of its player
    bool stopRecordLocation = false;
    glm::vec3 lastLeavePosition { 0 }; // its position in the last frame; stays the same while stopRecordLocation is set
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
    int32_t career_ = -1, actCareer_ = -1; // the career that was set, and that of the last action
    int32_t rideRequest_ = 0; // the number of the latest request for a mount
    std::string curAction_, clip_;
    AnimationCompleted AnimationComplete_;
    audio::Voice voice_ = 0;
};
