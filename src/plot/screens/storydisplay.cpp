#include "plot/screens/storydisplay.h"

#include "battle/hud/bossbloodinfo.h"
#include "battle/hud/panels/pause.h"
#include "battle/hud/panels/starmissions.h"
#include "battle/hud/roleinfo.h"
#include "battle/modes/opening/lessons.h"
#include "core/constutility.h"
#include "core/messagebus.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "core/timemanager.h"
#include "data/texts/language.h"
#include "game/spokenlines.h"
#include "platform/audio/mixer.h"
#include "platform/lastfound.h"
#include "platform/sheet.h"
#include "platform/stage/body.h"
#include "platform/stage/set.h"
#include "platform/stage/shown.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "ui/common/dialogs/talkbubble.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(PlotTalk, bubble, choices, portrait, face, answers, OnClickNext, OnClickAnswer)
DESCRIBE(BarkBubble, words)
DESCRIBE(StoryDisplay)
DESCRIBE(BubbleDisplay, GoOn)

namespace {

/// Returns a line of a conversation. `text` is the id of a text, or the text itself.
std::string Words(const std::string& text) { return M::Language::DebugGet(std::string_view(text)); }

/// The object that plays conversations and sequences. It isn't destroyed when the scene changes.
const bool registered = BeforeFirstScene([] {
    const Ref<GameObject> teller = TheWorld().Create("Story");
    const Ref<story::Story> story = teller->Add<story::Story>();
    if (UIController::CanvasFront()) // without a user interface, conversations can't be shown
        story->display = teller->Add<StoryDisplay>();
    TheWorld().Create("Bubbles", teller)->Add<BubbleDisplay>();
    KeepOnLoad(*teller);
});

}

// Conversations

void PlotTalk::Say(const std::string& who, const std::string& picture, const std::string& text)
{
    choices->Shown(false);
    bubble->Shown(true);
    portrait->Shown(!picture.empty());
    face->src = picture;
    bubble->setText(who, text);
}

void PlotTalk::Ask(const std::vector<std::string>& texts)
{
    choices->Shown(true);
    for (size_t i = 0; i < answers.size(); ++i) {
        answers[i]->Shown(i < texts.size());
        if (i < texts.size())
            answers[i]->text = Words(texts[i]);
    }
}

void PlotTalk::OnStart()
{
    if (const Ref<Ui> ui = world.Find<Ui>())
        ui->hotkey.Add(*this, &PlotTalk::OnKey);
}

void PlotTalk::OnKey(Key key)
{
    if (key == Key::Space && object->ActiveInScene())
        OnClickNext();
}

/// Shows the whole line if it is still appearing, otherwise the next one. While there are answers, the player must choose one.
void PlotTalk::OnClickNext()
{
    if (!bubble->isCanNext())
        bubble->OnClickNext();
    else if (!choices->Shown())
        world.Find<story::Story>()->Next();
}

void PlotTalk::OnClickAnswer(int32_t index) { world.Find<story::Story>()->Choose(size_t(index)); }

/// Returns the window for conversations, which is created at its first use. Null without a user interface.
Ref<PlotTalk> StoryDisplay::Window()
{
    if (!window_ && UIController::CanvasFront())
        window_ = templates.Make("PlotTalk", world, UIController::CanvasFront())->Find<PlotTalk>();
    return window_;
}

/// Shows a line of a conversation. For the player's own hero, shows the hero's name and portrait, which battles store as the facts "hero"
/// and "heroFace".
void StoryDisplay::OnLine(const std::string& who, const std::string& text)
{
    const Ref<PlotTalk> window = Window();
    const text::Facts& facts = *object->Find<story::Story>()->facts;
    const bool isHero = !who.empty() && who == facts.Get("hero").Text();
    if (window)
        window->Say(isHero ? Escaped(who) : Words(who), isHero ? facts.Get("heroFace").Text() : "", Words(text));
}

void StoryDisplay::OnChoices(const std::vector<std::string>& choices)
{
    if (const Ref<PlotTalk> window = Window())
        window->Ask(choices);
}

void StoryDisplay::OnOver()
{
    if (window_)
        window_->object->Destroy();
}

// Barks: short lines above a character's head

namespace {

bool IsFighter(const GameObject& speaker)
{
    using Const = ConstUtility;
    const char* tags[] { Const::TagPlayer, Const::TagFriend, Const::TagEnemy, Const::TagBoss };
    return std::ranges::find(tags, speaker.tag) != std::end(tags);
}

/// Plays a murmuring voice. Its pitch depends on the speaker.
void Murmur(const GameObject& speaker)
{
    const auto pitch = 0.8f + 0.05f * float(std::hash<std::string>()(speaker.name) % 10);
    speaker.world.Get<audio::Mixer>().Play("FighterVoice", { .pitch = pitch });
}

}

/// Shows a line that somebody says outside a conversation in a speech bubble.
void StoryDisplay::OnBark(Ref<GameObject> speaker, const std::string& text)
{
    const Ref<GameObject> canvas = UIController::Canvas();
    const bool isFighter = speaker && IsFighter(*speaker), isShown = !isFighter || SpokenLines::AreShown();
    if (isFighter && isShown && SpokenLines::AreHeard())
        Murmur(*speaker);
    if (speaker && canvas && isShown)
        templates.Make("BarkBubble", world, canvas)->Find<BarkBubble>()->Say(speaker, Words(text));
    else
        world.Find<story::Story>()->barkOver({ speaker, {} });
}

void BubbleDisplay::OnCreate() { world.Find<story::Story>()->barkOver.Add(*this, &BubbleDisplay::OnBarkOver); }

/// Shows a line above its speaker's head. If there is no such speaker, the conversation continues at once.
void BubbleDisplay::OnLine(const std::string& who, const std::string& text)
{
    speaker_ = world.Find(who);
    isSaying_ = bool(speaker_);
    speaker_ ? OnBark(speaker_, text) : Later(0, "GoOn");
}

/// Continues the conversation when the speaker's bubble has disappeared.
void BubbleDisplay::OnBarkOver(story::Roles who)
{
    if (isSaying_ && who.speaker == speaker_) {
        isSaying_ = false;
        GoOn();
    }
}

void BubbleDisplay::GoOn()
{
    if (const Ref<story::Story> story = world.Find<story::Story>())
        story->Next();
}

/// Called when the conversation is over. The next one is shown in the usual window again.
void BubbleDisplay::OnOver()
{
    isSaying_ = false;
    if (const Ref<story::Story> story = world.Find<story::Story>()) // null while the program ends
        story->display = story->object->Find<StoryDisplay>();
}

void BarkBubble::Say(Ref<GameObject> speaker, const std::string& text)
{
    if (IsFighter(*speaker)) // removes earlier lines of the same fighter
        for (const Ref<BarkBubble>& other : UIController::Canvas()->FindAll<BarkBubble>()) {
            if (other->speaker_ == speaker)
                other->until_ = other->alpha = 0;
        }
    speaker_ = speaker;
    words->text = text;
    until_ = world.clock.RealNow() + 1.5 + 0.05 * double(text.size());
    alpha = 0;
    MessageBus::AddListener(ConstUtility::MESSAGEFIGHTEND, *this, &BarkBubble::OnFightEnd);
}

/// Removes the bubble, and reports that its line is over.
void BarkBubble::Over()
{
    object->Destroy();
    if (const Ref<story::Story> story = world.Find<story::Story>())
        story->barkOver({ speaker_, {} });
}

/// Returns whether the battle is paused, or covered by the window for settings.
static bool IsFightBehindWindow()
{
    using Window = M::Battle::GameSettingUIManager;
    return M::Common::TimeManager::GamePause() || (Window::IsValid() && Window::I()->IsOpen());
}

/// Returns whether this bubble would cover an earlier one. In this case it stays hidden until the other one has disappeared.
bool BarkBubble::LiesOverAnother()
{
    const glm::vec2 size = Wanted();
    for (const Ref<BarkBubble>& other : UIController::Canvas()->FindAll<BarkBubble>()) {
        if (other == this)
            return false;
        const glm::vec2 theirs = other->Wanted(), away = shift + size / 2.f - other->shift - theirs / 2.f;
        if (other->alpha > 0 && std::abs(away.x) < (size.x + theirs.x) / 2 && std::abs(away.y) < (size.y + theirs.y) / 2)
            return true;
    }
    return false;
}

/// Returns the places of what the player watches in a fight: the life bars of the boss and the player, the list of goals, which slides away
/// after some seconds, and the hint of a lesson.
static std::vector<layout::Rect> Watched(World& world)
{
    const Ref<M::Battle::TutorialController_XinShou> lessons = LastFound<M::Battle::TutorialController_XinShou>(world);
    std::vector<layout::Rect> places;
    for (const Component* part : std::initializer_list<const Component*> {
             LastFound<M::Battle::Controller::BossBloodInfoController>(world).Get(), LastFound<M::Battle::RoleInfo>(world).Get(),
             LastFound<M::Battle::StarMissions>(world).Get(), lessons ? lessons->Hint().Get() : nullptr })
        if (part)
            places.push_back(part->object->Find<Widget>()->OnScreen());
    return places;
}

/// Moves the words of a fighter so that they are completely visible, and stay below everything that the player watches. Returns false while
/// the window of a pause covers the fight.
bool BarkBubble::PlaceInFight(const stage::Camera& camera)
{
    if (speaker_->tag == ConstUtility::TagPlayer) { // below the hero's feet, since the opponents are above and beside the hero
        const Ref<stage::Body> body = speaker_->Find<stage::Body>();
        shift.y = camera.OnScreen(body ? body->Seen() : speaker_->transform->WorldPosition()).y + 34;
    }
    const layout::Rect& screen = LastFound<Ui>(world)->Place();
    const glm::vec2 size = Wanted(), first(-Sheet::margin, 0), last(screen.w - size.x - Sheet::margin, screen.h - size.y);
    shift = glm::max(first, glm::min(shift, last));
    for (const layout::Rect& part : Watched(world)) {
        const float left = shift.x + Sheet::margin;
        if (left < part.x + part.w && left + size.x > part.x && shift.y < part.y + part.h && shift.y + size.y > part.y)
            shift.y = part.y + part.h + 8;
    }
    return !IsFightBehindWindow();
}

/// Returns whether the words of a townsperson above this point are neither cut off by the edge nor covered by a screen, a button or earlier
/// words. They are never moved.
bool BarkBubble::IsClearInTown(glm::vec2 head)
{
    Ui& ui = *LastFound<Ui>(world);
    const glm::vec2 size = Wanted();
    const bool isInside = head.x > size.x / 2 && head.x < ui.Place().w - size.x / 2 && head.y > size.y + 14;
    const auto isFreeAt = [&](float x) { return ui.IsFree({ x, head.y - 14 }) && ui.IsFree({ x, head.y - 14 - size.y }); };
    return isInside && isFreeAt(head.x) && isFreeAt(head.x - size.x / 2) && isFreeAt(head.x + size.x / 2) && !LiesOverAnother();
}

/// Keeps the bubble beside its speaker, hides it while it has no place there, and fades it out when its time is over.
void BarkBubble::OnAfterFrame()
{
    const Ref<stage::Set> set = stage::ShownIn(world);
    const bool isOver = !speaker_ || !speaker_->ActiveInScene() || !set || world.clock.RealNow() > until_;
    alpha += std::clamp((isOver ? 0 : 1) - alpha, -5 * world.clock.RealDelta(), 5 * world.clock.RealDelta());
    if (isOver) {
        if (alpha <= 0)
            Over();
        return;
    }
    // The main screen may come after the bubble. Without this, it would write the speaker's name across it.
    const Ref<MainController> town = MainController::instance();
    if (town && town->transform->Parent() == transform->Parent() && town->transform->Index() > transform->Index())
        transform->Index(town->transform->Index());
    const stage::Camera camera = set->Seen();
    const Ref<stage::Body> body = speaker_->Find<stage::Body>();
    const glm::vec3 head = camera.OnScreen(body ? body->Top() : speaker_->transform->WorldPosition());
    const glm::vec2 size = Wanted();
    shift = { head.x - size.x / 2 - Sheet::margin, head.y - size.y - 14 }; // centred above the speaker's head
    const bool hasPlace = IsFighter(*speaker_) ? PlaceInFight(camera) : IsClearInTown(head);
    if (head.z <= 0 || !hasPlace) // behind the camera, or covered
        alpha = 0;
}
