#include "platform/ui/fonts.h"
#include "platform/ui/painter.h"
#include "platform/world.h"
#include "platform/ui/widgets.h"

#include <cmath>

namespace {

bool Begins(char c) { return (c & 0xC0) != 0x80; }
size_t Characters(std::string_view text) { return size_t(std::ranges::count_if(text, Begins)); }

size_t Next(std::string_view text, size_t at)
{
    while (at < text.size() && !Begins(text[++at])) { }
    return std::min(at, text.size());
}

size_t Before(std::string_view text, size_t at)
{
    while (at > 0 && !Begins(text[--at])) { }
    return at;
}

}

const theme::Font& Input::Face() const { return font ? *font : theme::Current().FontOf("body"); }
size_t Input::Mark() const { return text.size() - std::min(behind_, text.size()); }
std::string Input::Shown(std::string_view part) const { return secret ? std::string(Characters(part), '*') : std::string(part); }
float Input::WidthOf(std::string_view part) const { return theme::TextWidth(Face(), Face().size, Shown(part)); }

void Input::Type(std::string_view typed)
{
    composed_.clear();
    const size_t before = text.size();
    size_t at = Mark();
    for (const char c : typed) {
        if (Begins(c) && Characters(text) >= size_t(longest))
            break;
        if (static_cast<unsigned char>(c) >= ' ')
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
    const size_t at = Mark();
    switch (key) {
    case Key::Enter: return entered();
    case Key::Erase: return Erase(Before(text, at), at);
    case Key::Delete: return Erase(at, Next(text, at));
    case Key::Left: behind_ = text.size() - Before(text, at); break;
    case Key::Right: behind_ = text.size() - Next(text, at); break;
    case Key::Home: behind_ = text.size(); break;
    case Key::End: behind_ = 0; break;
    default: break;
    }
}

/// How far the text is moved to the left, so that the mark stays in sight.
float Input::Over() const
{
    return hasKeys_ ? std::max(0.f, WidthOf(text.substr(0, Mark()) + composed_) + 4 - (Place().w - pad.left - pad.right)) : 0;
}

/// The mark goes to the nearest gap between two characters.
void Input::OnDown(const Touch& touch)
{
    const float wanted = touch.at.x - OnScreen().x - pad.left + Over();
    size_t best = 0;
    for (size_t at = 0; at < text.size();) {
        at = Next(text, at);
        if (std::abs(WidthOf(text.substr(0, at)) - wanted) < std::abs(WidthOf(text.substr(0, best)) - wanted))
            best = at;
    }
    behind_ = text.size() - best;
}

void Input::Paint(theme::Painter& painter)
{
    const theme::Font& face = Face();
    const float line = theme::LineHeight(face.size), over = Over();
    const glm::vec2 at(Place().x + pad.left - over, Place().y + (Place().h - line) / 2);
    painter.Clip({ Place().x + pad.left - 2, Place().y, Place().w - pad.left - pad.right + 4, Place().h });
    if (text.empty() && composed_.empty() && !hasKeys_)
        painter.DrawText(face, face.size, hint, at, "dim");
    const std::string before = text.substr(0, Mark());
    const float start = WidthOf(before), composed = WidthOf(composed_);
    painter.DrawText(face, face.size, Shown(before + composed_ + text.substr(Mark())), at);
    const theme::Frame& mark = theme::Current().FrameOf("caret");
    if (!composed_.empty())
        painter.DrawFrame(mark, { at.x + start, at.y + line - 3, composed, 1.5f });
    if (hasKeys_ && std::fmod(world.clock.RealNow(), 1) < .6)
        painter.DrawFrame(mark, { at.x + start + composed + 1, at.y + 2, 2, line - 4 });
    painter.Unclip();
}
