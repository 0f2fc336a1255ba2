#include "platform/ui/fonts.h"
#include "platform/ui/marking.h"
#include "platform/ui/painter.h"
#include "platform/world.h"
#include "platform/ui/widgets.h"

#include <cmath>

namespace {

bool Begins(char c) { return (c & 0xC0) != 0x80; }
size_t Characters(std::string_view text) { return size_t(std::ranges::count_if(text, Begins)); }

size_t Next(std::string_view text, size_t at)
{
    return size_t(std::find_if(text.begin() + ptrdiff_t(std::min(at + 1, text.size())), text.end(), Begins) - text.begin());
}

size_t Before(std::string_view text, size_t at)
{
    while (at > 0 && !Begins(text[--at])) { }
    return at;
}

Ref<Input> marked;

}

void marking::MarkAll(const Ref<Input>& field) { marked = field; }
std::string marking::Marked() { return marked && marked->HasKeys() && !marked->secret ? marked->text : ""; }

void marking::Cut()
{
    if (const Ref<Input> field = std::exchange(marked, nullptr); field && !field->text.empty()) {
        field->text.clear();
        field->changed();
    }
}

const theme::Font& Input::Face() const { return font ? *font : theme::Current().FontOf("body"); }
size_t Input::Mark() const { return text.size() - std::min(behind_, text.size()); }
std::string Input::Shown(std::string_view part) const { return secret ? std::string(Characters(part), '*') : std::string(part); }
float Input::WidthOf(std::string_view part) const { return theme::TextWidth(Face(), Face().size, Shown(part)); }

void Input::Type(std::string_view typed)
{
    composed_.clear();
    if (!typed.empty() && std::exchange(marked, nullptr) == this)
        text.clear();
    const size_t before = text.size();
    behind_ = std::min(behind_, before); // the text that stood behind the mark may be gone
    size_t at = Mark();
    for (const char c : typed) {
        if (Begins(c) && Characters(text) >= size_t(longest))
            break;
        if (static_cast<unsigned char>(c) >= ' ' || (c == '\n' && lines > 1))
            text.insert(text.begin() + ptrdiff_t(at++), c);
    }
    if (text.size() != before)
        changed();
}

void Input::Erase(size_t from, size_t to)
{
    if (from == to)
        return;
    behind_ = text.size() - to;
    text.erase(from, to - from);
    changed();
}

void Input::Press(Key key)
{
    if (marked == this && (key == Key::Erase || key == Key::Delete))
        return marking::Cut();
    if (key != Key::Space)
        marked = nullptr;
    const size_t at = Mark();
    switch (key) {
    case Key::Enter: return lines > 1 ? Type("\n") : entered();
    case Key::Erase: return Erase(Before(text, at), at);
    case Key::Delete: return Erase(at, Next(text, at));
    case Key::Left: behind_ = text.size() - Before(text, at); break;
    case Key::Right: behind_ = text.size() - Next(text, at); break;
    case Key::Home: behind_ = text.size(); break;
    case Key::End: behind_ = 0; break;
    default: break;
    }
}

glm::vec2 Input::Content(float) { return { 200, std::max(30.f, float(lines) * theme::LineHeight(Face().size)) }; }

/// Where the text stands: inside the padding, after the caption.
layout::Rect Input::Room() const
{
    const float label = caption.empty() ? 0 : theme::TextWidth(Face(), Face().size, caption) + 14;
    return { Place().x + pad.left + label, Place().y + pad.top, Place().w - pad.left - pad.right - label,
        Place().h - pad.top - pad.bottom };
}

/// Where each line begins. Long ones are broken between words, if there are several lines.
std::vector<size_t> Input::Starts(const std::string& whole) const
{
    std::vector<size_t> starts { 0 };
    const float room = Room().w;
    for (size_t at = 0, blank = 0; lines > 1 && at < whole.size();) {
        const size_t from = starts.back(), next = Next(whole, at);
        if (whole[at] == '\n')
            starts.push_back(next);
        else if (WidthOf(std::string_view(whole).substr(from, next - from)) > room && at > from)
            starts.push_back(blank > from ? blank : at);
        if (whole[at] == ' ')
            blank = next;
        at = std::max(next, starts.back());
    }
    return starts;
}

glm::vec2 Input::PlaceOf(const std::string& whole, size_t mark) const
{
    const std::vector<size_t> starts = Starts(whole);
    const auto line = std::ranges::upper_bound(starts, mark) - starts.begin() - 1;
    const size_t from = starts[size_t(line)];
    return { WidthOf(std::string_view(whole).substr(from, mark - from)), float(line) * theme::LineHeight(Face().size) };
}

/// How far the text is moved so that the mark stays in sight.
glm::vec2 Input::Over(const std::string& whole, size_t mark) const
{
    if (!hasKeys_)
        return glm::vec2(0);
    const glm::vec2 at = PlaceOf(whole, mark);
    const float line = theme::LineHeight(Face().size);
    return glm::max(glm::vec2(lines > 1 ? 0 : at.x + 4 - Room().w, lines > 1 ? at.y + line - Room().h : 0), 0.f);
}

/// The mark goes to the nearest gap between two characters.
void Input::OnDown(const Touch& touch)
{
    const layout::Rect screen = OnScreen(), room = Room();
    const glm::vec2 wanted = touch.at - glm::vec2(screen.x + room.x - Place().x, screen.y + room.y - Place().y) + Over(text, Mark());
    const float line = theme::LineHeight(Face().size);
    const auto away = [&](size_t mark) {
        const glm::vec2 at = PlaceOf(text, mark);
        return std::abs(at.x - wanted.x) + (lines > 1 ? 100 * std::abs(at.y + line / 2 - wanted.y) : 0);
    };
    size_t best = 0;
    for (size_t at = 0; at < text.size();) {
        at = Next(text, at);
        if (away(at) < away(best))
            best = at;
    }
    behind_ = text.size() - best;
    marked = nullptr;
}

void Input::Paint(theme::Painter& painter)
{
    const theme::Font& face = Face();
    const float line = theme::LineHeight(face.size);
    const layout::Rect room = Room();
    const float top = lines > 1 ? room.y : Place().y + (Place().h - line) / 2;
    if (!caption.empty())
        painter.DrawText(face, face.size, caption, { Place().x + pad.left, top }, "dim");
    painter.Clip({ room.x - 2, Place().y, room.w + 4, Place().h });
    if (text.empty() && composed_.empty() && !hasKeys_)
        painter.DrawText(face, face.size, hint, { room.x, top }, "dim");
    const std::string whole = text.substr(0, Mark()) + composed_ + text.substr(Mark());
    const size_t end = Mark() + composed_.size();
    const glm::vec2 at = glm::vec2(room.x, top) - Over(whole, end);
    const std::vector<size_t> starts = Starts(whole);
    for (size_t i = 0; i < starts.size(); ++i) {
        std::string part = whole.substr(starts[i], i + 1 < starts.size() ? starts[i + 1] - starts[i] : whole.npos);
        std::erase(part, '\n');
        if (marked == this && hasKeys_)
            painter.DrawFrame(theme::Current().FrameOf("marked"), { at.x, at.y + float(i) * line, WidthOf(part), line });
        painter.DrawText(face, face.size, Shown(part), at + glm::vec2(0, float(i) * line));
    }
    const theme::Frame& mark = theme::Current().FrameOf("caret");
    const glm::vec2 typed = at + PlaceOf(whole, end);
    if (const float composed = WidthOf(composed_); composed > 0)
        painter.DrawFrame(mark, { typed.x - composed, typed.y + line - 3, composed, 1.5f });
    if (hasKeys_ && std::fmod(world.clock.RealNow(), 1) < .6)
        painter.DrawFrame(mark, { typed.x + 1, typed.y + 2, 2, line - 4 });
    painter.Unclip();
}
