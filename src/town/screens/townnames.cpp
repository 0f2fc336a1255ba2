#include "town/screens/townnames.h"

#include "data/texts/language.h"
#include "platform/ease.h"
#include "platform/sheet.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "town/scene/localrolecreater.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(TownNames, Look)
DESCRIBE(NpcTalkTip)

void NpcTalkTip::SetShowHide(const std::string& picture)
{
    currType = !picture.empty();
    if (currType)
        picture_ = picture;
}

void NpcTalkTip::OnFrame()
{
    constexpr float time = 0.3f; // seconds
    size_ = std::clamp(size_ + (currType ? 1 : -1) * world.clock.Delta() / time, 0.f, 1.f);
}

std::string NpcTalkTip::Line() const
{
    const int32_t size = int32_t(34 * Eased(currType ? Ease::BackOut : Ease::QuadOut, size_));
    return size > 0 ? fmt::format("<size={}><sprite name={}></size>\n", size, picture_) : "";
}

/// Adds labels for new names, and removes those whose names no longer exist.
void TownNames::Look()
{
    std::erase_if(tags_, [](const Tag& tag) {
        if (!tag.name && tag.label)
            tag.label->object->Destroy();
        return !tag.name;
    });
    town_ = world.Find<stage::Set>();
    ui_ = world.Find<Ui>();
    if (!town_)
        return;
    for (const auto& name : town_->object->FindAll<PersonName>())
        if (std::ranges::find(tags_, name, &Tag::name) == tags_.end())
            Add(name);
}

void TownNames::Add(const Ref<PersonName>& name)
{
    const Ref<Label> label = templates.Make<Label>("TownNameTag", *this);
    tags_.push_back({ name, name->object->Find<stage::Body>(), label, label->object->Find<NpcTalkTip>() });
}

/// Places the names above their characters. Names that would overlap move up, or are hidden if there is no room; more important ones come
/// first.
void TownNames::OnAfterFrame()
{
    if (!town_ || !ui_)
        return;
    const stage::Camera camera = town_->Seen();
    std::vector<std::pair<Tag*, glm::vec3>> shown; // `z` is the distance from the camera
    for (Tag& tag : tags_) {
        const bool isThere = tag.name && !tag.name->isHidden && tag.name->object->ActiveInScene();
        tag.label->Shown(isThere);
        if (isThere)
            shown.emplace_back(
                &tag, camera.OnScreen(tag.body ? tag.body->Top() + glm::vec3(0, .14f, 0) : tag.name->transform->WorldPosition()));
    }
    std::ranges::stable_sort(
        shown, {}, [](const auto& each) { return std::pair(Rank(*each.first), Nearness(*each.first, each.second.z)); });
    std::vector<Area> taken; // areas with names, sorted with the lowest on the screen first
    const bool checksAgain = world.clock.RealNow() >= nextCheck_;
    if (checksAgain)
        nextCheck_ = world.clock.RealNow() + 0.1;
    for (auto& [tag, at] : shown) {
        // The name of a place needs a gap below it, or it would look like the title of a character there.
        const float gap = tag->body ? 0 : 28;
        const float lowest = at.y + gap;
        const glm::vec2 size = tag->size + glm::vec2(0, gap);
        std::optional<float> room = Above(taken, { at.x, lowest }, size);
        if (!tag->body && room != lowest)
            room.reset(); // The name of a place never moves up: it would seem to belong to the character below it.
        // A name that is hidden, because it would overlap a control of the screen, leaves its room to other names.
        if (room && tag->isClear.value_or(true)) {
            const Area own { at.x, size.x, *room - size.y, *room };
            taken.insert(std::ranges::upper_bound(taken, own.bottom, std::greater(), &Area::bottom), own);
        }
        at.y = room.value_or(lowest) - gap;
        Place(*tag, at, room.has_value(), checksAgain);
    }
}

/// Returns the priority for names that compete for room; the lowest number wins. The player's own name comes first, then NPCs with a
/// mission.
int32_t TownNames::Rank(const Tag& tag)
{
    return tag.name->transform == Quorl2::Walk::LocalRoleCreater::role ? 0 : !tag.name->mark.empty() ? 1 : 2;
}

/// Returns the distance for sorting names. For names that are already visible it is reduced a little, so that names don't flicker.
float TownNames::Nearness(const Tag& tag, float distance) { return distance - (tag.label->alpha > 0.5f ? 1.5f : 0); }

/// Returns the lower edge for a name, so that the names of characters who stand behind each other are stacked, with the nearest one lowest.
/// Returns nothing if the name would hang too far above its character.
std::optional<float> TownNames::Above(const std::vector<Area>& taken, const glm::vec2& at, const glm::vec2& size)
{
    constexpr float farthest = 36;
    float bottom = at.y;
    for (const Area& other : taken) {
        const bool isBeside = std::abs(other.middle - at.x) >= (other.width + size.x) / 2;
        if (!isBeside && bottom > other.top && bottom - size.y < other.bottom)
            bottom = other.top;
    }
    if (at.y - bottom > farthest)
        return std::nullopt;
    return bottom;
}

/// Returns whether no control of the screen overlaps the name. A control closely above the name counts, too, as the name would look like
/// its caption. What only catches touches in front of the screen, as lessons do, covers nothing.
bool TownNames::IsClear(const glm::vec2& corner, const glm::vec2& size) const
{
    constexpr float apart = 18;
    const auto isCovered = [this](glm::vec2 at) {
        const Widget* top = ui_->Hit(at);
        return top && (top->frame || UIController::instance()->canvasMain->Hit(at));
    };
    for (const float x : { 0.f, .25f, .5f, .75f, 1.f })
        for (const float y : { -apart, .1f * size.y, .9f * size.y })
            if (isCovered(corner + glm::vec2(x * size.x, y)))
                return false;
    return true;
}

/// Updates the text, place and visibility of a name. `at` is its position on the screen, with the distance from the camera as z.
void TownNames::Place(Tag& tag, glm::vec3 at, bool hasRoom, bool checksAgain) const
{
    Label& label = *tag.label;
    const std::string& title = tag.name->title;
    tag.tip->SetShowHide(tag.name->mark);
    const std::string text = tag.tip->Line() + (title.empty() ? "" : fmt::format("<color=gold>{}</color>\n", Escaped(title)))
        + Escaped(tag.name->text) + (tag.name->isOnItsWay ? "\n<color=white>" + M::Language::DebugGet("town/onway") + "</color>" : "");
    label.color = fmt::format("{0}*1.35 {0}", tag.name->color);
    const theme::FontName font = at.z > 22 ? "namefarthest" : at.z > 15 ? "namefar" : "name"; // metres from the camera
    if (label.text != text || label.font != font) {
        label.text = text;
        label.font = font;
        tag.size = label.Wanted();
    }
    const glm::vec2& size = tag.size;
    label.shift = { at.x - size.x / 2 - Sheet::margin, at.y - size.y - 2 };
    // A name fades out when it is behind the camera, cut off by the screen's upper edge, or covered by controls.
    if (!hasRoom)
        tag.isClear.reset();
    else if (checksAgain || !tag.isClear)
        tag.isClear = IsClear({ at.x - size.x / 2, at.y - size.y }, size);
    const bool isFree = hasRoom && at.z > 0 && at.y - size.y >= 0 && *tag.isClear;
    label.alpha = std::clamp(label.alpha + (isFree ? 4 : -4) * world.clock.RealDelta(), 0.f, 1.f);
}
