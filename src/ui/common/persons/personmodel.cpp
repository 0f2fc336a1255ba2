#include "ui/common/persons/personmodel.h"

#include "core/above/town.h"
#include "core/log.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/dress/port.h"
#include "data/dress/rows.h"
#include "data/equipment/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rolelooks.h"
#include "data/heroes/rows.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/social/rows.h"
#include "data/social/titleport.h"
#include "platform/motion/clip.h"
#include "platform/stage/lights.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/persons/personname.h"
#include "ui/common/persons/ridingapetmodel.h"

#include <charconv>

DESCRIBE(PersonModel)

namespace {

constexpr float nearlyDone = 0.9f;

/// Reads a number from the look or title of another player. Returns `fallback` if the text contains none.
int32_t NumberOr(int32_t fallback, std::string_view text)
{
    std::from_chars(text.data(), text.data() + text.size(), fallback);
    return fallback;
}

/// The figures of other players and of the crowd, for `DeleteRemotes`.
struct Remotes {
    explicit Remotes(World&) { }
    void Add(Ref<GameObject> person)
    {
        std::erase_if(all, [](const auto& each) { return !each; }); // forget those that were destroyed
        all.push_back(std::move(person));
    }

    std::vector<Ref<GameObject>> all;
};

/// The animation clip for each action. Attacks have a different one for each career: warrior, archer, mage.
struct NamedAction {
    std::string_view name;
    std::array<std::string_view, 3> clips;
};
constexpr NamedAction actions[] {
    { PersonModel::IDLE, { "idle", "idle", "idle" } },
    { PersonModel::RUN, { "run", "run", "run" } },
    { PersonModel::C2, { "slash", "shoot", "cast" } },
    { PersonModel::C3, { "cut3", "backleap", "unleash" } },
    { PersonModel::C4, { "fall", "fall", "fall" } },
    { PersonModel::IDLE2, { "cheer", "cheer", "cheer" } },
    { PersonModel::WIN, { "win", "win", "win" } },
    { PersonModel::START, { "greet", "greet", "greet" } },
};

bool IsMount(std::string_view loadId) { return !loadId.empty() && loadId != "0"; }

}

// ---- Creation ----

Ref<PersonModel> PersonModel::Create(Ref<GameObject> layer, const std::string& name)
{
    const Ref<GameObject> made = layer->world.Create(name, layer, Born::Inactive);
    const Ref<stage::Body> body = made->Add<stage::Body>();
    const Ref<PersonModel> person = made->Add<PersonModel>();
    person->body_ = body; // set here, as the figure is dressed while it is inactive, and OnCreate is called later
    return person;
}

Ref<PersonModel> PersonModel::CreatePersonModel(const Ptr<User_pet>& userPet, Ref<GameObject> layer, bool isUI, bool isShowRide)
{
    const auto row = userPet->BasePet();
    if (!row)
        return nullptr;
    const Ref<PersonModel> person = Create(layer, row->urlSwf);
    person->isUI = isUI;
    person->UserPet(userPet);
    person->object->Active(true);
    if (const auto ride = isShowRide && !isUI ? userPet->UserRide() : nullptr; ride && ride->BaseRide())
        person->ChangeRideModel(ride->BaseRide()->urlSwf);
    return person;
}

Ref<PersonModel> PersonModel::CreatePersonModelWalk(const Ptr<User_pet>& userPet, Ref<GameObject> layer, bool isShowRide)
{
    return CreatePersonModel(userPet, layer, /*isUI=*/false, isShowRide);
}

/// Creates a figure from the table's row for a model. `loadIds` also contains the phase of growth, as in "Male_3".
Ref<PersonModel> PersonModel::CreateById(const std::string& modelId, const std::string& loadIds, Ref<GameObject> layer, int32_t career)
{
    const auto row = DataPort::pet->SelectFirstBase(modelId);
    if (!row)
        return nullptr;
    const std::string_view phase = values::Entry(loadIds, 1, '_');
    const Ref<PersonModel> person = Create(layer, modelId);
    person->basePet_ = row;
    person->career_ = career;
    person->bodyPart.Person(person->body_, RoleLooks::Of(row->id, NumberOr(1, phase)));
    if (!phase.empty())
        person->bodyPart.InitEquipUrl = loadIds;
    person->object->Active(true);
    return person;
}

Ref<PersonModel> PersonModel::CreatePersonModel(
    const std::string& loadIds, const std::string& loadRideId, Ref<GameObject> layer, bool isUI, bool isToArray, int32_t career)
{
    const std::string modelId(isToArray ? values::Entry(loadIds, 0, '_') : loadIds);
    const Ref<PersonModel> person = CreateById(modelId, loadIds, layer, career);
    if (!person)
        return nullptr;
    person->isUI = isUI;
    if (IsMount(loadRideId))
        person->ChangeRideModel(loadRideId);
    return person;
}

Ref<PersonModel> PersonModel::CreatePersonModelWalk(
    const std::string& loadIds, const std::string& loadRideId, Ref<GameObject> layer, int32_t career)
{
    const Ref<PersonModel> person = CreatePersonModel(loadIds, loadRideId, layer, /*isUI=*/false, /*isToArray=*/true, career);
    if (person)
        layer->world.Get<Remotes>().Add(person->object);
    return person;
}

Ref<PersonModel> PersonModel::CreateEnemyPersonModel(const std::string& loadIds, Ref<GameObject> layer, int32_t career)
{
    if (loadIds.empty())
        return nullptr;
    const Ref<PersonModel> person = Create(layer, loadIds);
    person->career_ = career;
    person->bodyPart.Person(person->body_, RoleLooks::OfEnemy(loadIds));
    person->object->Active(true);
    return person;
}

void PersonModel::DeleteRemotes()
{
    for (const auto& remote : std::exchange(TheWorld().Get<Remotes>().all, {}))
        if (remote)
            remote->Destroy();
}

int32_t PersonModel::getRoleId(std::string_view role)
{
    if (role != "Male" && role != "Girl")
        spdlog::error("转换人物数字标识{} (this is neither Male nor Girl)", role);
    return role == "Girl" ? 2 : 1;
}

void PersonModel::OnCreate()
{
    body_ = object->Find<stage::Body>();
    topPro_ = object->Find<PersonName>();
}

void PersonModel::UserPet(Ptr<User_pet> hero)
{
    userPet_ = std::move(hero);
    basePet_ = userPet_->BasePet();
    const int32_t phase = userPet_->curPhase();
    bodyPart.Person(body_, RoleLooks::Of(userPet_->pid, phase));
    if (phase > 1)
        bodyPart.InitEquipUrl = basePet_->urlSwf;
    SetBodyDress();
}

int32_t PersonModel::career() const { return userPet_ ? userPet_->curCareer() : career_; }

// ---- Actions ----

/// Returns the animation clip for an action and a career, or "idle" if the figure has no such clip.
std::string PersonModel::ClipOf(std::string_view action, int32_t career) const
{
    const auto known = std::ranges::find(actions, action, &NamedAction::name);
    const std::string clip(known == std::end(actions) ? action : known->clips[std::clamp(career, 1, 3) - 1]);
    return motion::clips.Has(body_->player.family + clip) ? clip : "idle"; // animals don't have all clips
}

void PersonModel::SetAction(const std::string& action, bool isAction, AnimationCompleted AnimationComplete, int32_t career)
{
    if (career != -1)
        actCareer_ = career;
    else if (basePet_ && basePet_->IsRole())
        actCareer_ = basePet_->career;
    const std::string clip = ClipOf(action, actCareer_);
    if (!isAction && clip == clip_ && body_->clip == clip)
        return;
    body_->player.family = body_->look.skeleton ? body_->look.skeleton->clips : "";
    body_->Play(clip);
    clip_ = clip;
    curAction_ = action;
    if (action == IDLE)
        SetShowAutoMove(false);
    AnimationComplete_ = std::move(AnimationComplete);
}

float PersonModel::ActionSeconds() const
{
    const motion::Clip* clip = motion::clips.Find(body_->player.family + clip_);
    return clip ? clip->seconds : 0;
}

/// Calls back when the action is almost over.
void PersonModel::OnFrame()
{
    if (!AnimationComplete_)
        return;
    const bool isOver = body_->clip != clip_; // a short clip may end between two frames
    if (!isOver && body_->player.Position() < nearlyDone)
        return;
    const auto complete = isOver ? std::exchange(AnimationComplete_, {}) : AnimationComplete_;
    complete(*this);
}

/// Records where the figure stands, unless stopRecordLocation is set.
void PersonModel::OnAfterFrame()
{
    if (stopRecordLocation)
        return;
    lastLeavePosition = transform->WorldPosition();
    lastLeaveRotation = transform->rotation;
}

void PersonModel::SetShowAutoMove(bool isShown)
{
    if (!topPro_ || isUI || topPro_->isOnItsWay == isShown)
        return;
    topPro_->isOnItsWay = isShown;
}

void PersonModel::SetStopMove()
{
    if (above::town->Player() == transform)
        above::town->StopPlayer();
}

// ---- Clothes ----

void PersonModel::SetBodyDress(std::string_view listDress)
{
    if (!userPet_)
        return;
    DressTable table = DressTable::Of(*userPet_);
    if (!listDress.empty()) {
        const std::string held = table.held;
        table = {};
        table.held = held;
        for (const int32_t id : values::Numbers(listDress))
            if (const auto row = DataPort::dress->ListBaseDress.Find(id))
                table[row->part] = row->urlswf;
    }
    bodyPart.changeDress(table);
}

void PersonModel::ChangeDressModel(std::string_view dress) { bodyPart.changeDress(DressTable::Read(dress)); }

void PersonModel::SetShowDress(const Ptr<Base_dress>& baseDress)
{
    if (!baseDress)
        return bodyPart.revertDressAll();
    DressTable table;
    table[baseDress->part] = baseDress->urlswf;
    bodyPart.changeDress(table, /*isDressShop=*/true);
}

void PersonModel::SetShowEquip(const Ptr<Base_equip>& baseEquip)
{
    if (!baseEquip)
        return bodyPart.revertDressAll();
    DressTable table;
    table.held = std::to_string(baseEquip->urlswf);
    bodyPart.changeDress(table, /*isDressShop=*/true);
}

// ---- Mounts ----

void PersonModel::SetMounts(Ref<RidingAPetModel> mounts)
{
    if (personRiding_)
        personRiding_->object->Destroy();
    personRiding_ = mounts;
    body_->mount = mounts ? mounts->Figure() : stage::FigureText();
    if (!mounts)
        return;
    mounts->person = transform;
    mounts->transform->Parent(object, Placement::KeepLocal);
    mounts->object->Active(false); // hidden, since the figure draws its mount together with itself
}

void PersonModel::ChangeRideModel(const std::string& loadId, std::function<void()> onComplete)
{
    const int32_t request = ++rideRequest_;
    if (!IsMount(loadId))
        return SetMounts(nullptr);
    RidingAPetModel::CreateRidingAPet(loadId, object, [=, me = Ref<PersonModel>(*this)](const Ref<RidingAPetModel>& ride) {
        if (!me || me->rideRequest_ != request) {
            if (ride)
                ride->object->Destroy();
            return;
        }
        me->SetMounts(ride);
        if (ride && onComplete)
            onComplete();
    });
}

float PersonModel::MoveSpeed() const
{
    const auto ride = personRiding_ && userPet_ ? userPet_->UserRide() : nullptr;
    const auto row = ride ? ride->BaseRide() : nullptr;
    return row ? row->move : 0;
}

// ---- Name and title over the head ----

void PersonModel::SetPersonTopProperty(const std::string& name, int32_t uid)
{
    UID = uid;
    if (!topPro_)
        topPro_ = object->Add<PersonName>();
    topPro_->text = name;
    topPro_->color = userPet_ ? "#77ffd7" : "white";
}

/// Shows the light effect that some titles have around the figure. An empty text or "0" removes it.
static void ShowTitleEffect(const Ref<GameObject>& person, const std::string& effect)
{
    constexpr std::string_view place = "title effect";
    const bool isWanted = !effect.empty() && effect != "0";
    for (const auto& lights : person->FindAll<stage::Lights>(Look::Everywhere)) {
        if (lights->object->name != place)
            continue;
        if (isWanted && lights->effect == effect)
            return;
        lights->object->Destroy(When::Now);
    }
    if (!isWanted)
        return;
    const auto made = person->world.Create(std::string(place), person, Born::Inactive);
    made->Add<stage::Lights>()->effect = effect;
    made->Active(true);
}

void PersonModel::SetPersonTtile(const std::string& titleId)
{
    if (!topPro_)
        return;
    const int32_t id = NumberOr(0, titleId);
    const auto row = id != 0 ? DataPort::title->GetBaseTitle.Find(id) : nullptr;
    topPro_->title = row ? row->name : "";
    ShowTitleEffect(object, row ? row->eff : "");
}

void PersonModel::SetTopProShowHide(bool isShown)
{
    if (!topPro_)
        topPro_ = object->Add<PersonName>(); // hides a name that is set later, too
    topPro_->isHidden = !isShown;
}

void PersonModel::PlayPetWinSound()
{
    StopPetWinSound();
    voice_ = world.Get<audio::Mixer>().Play(basePet_ && basePet_->sex == 2 /* a woman */ ? "HeroWinHigh" : "HeroWinLow", { .bus = "UI" });
}

void PersonModel::StopPetWinSound()
{
    if (voice_ != 0)
        world.Get<audio::Mixer>().Stop(std::exchange(voice_, 0));
}
