#include "platform/text/terms.h"
#include "platform/ui/fonts.h"
#include "platform/ui/marking.h"
#include "platform/ui/painter.h"
#include "platform/world.h"
#include "platform/ui/widgets.h"

#include <cmath>

namespace {

/// Returns whether a byte is the first one of a UTF-8 character.
bool Begins(char c) { return (c & 0xC0) != 0x80; }
size_t Characters(std::string_view text) { return size_t(std::ranges::count_if(text, Begins)); }

/// Returns the position of the character after the one at `at`.
size_t Next(std::string_view text, size_t at)
{
    return size_t(std::find_if(text.begin() + ptrdiff_t(std::min(at + 1, text.size())), text.end(), Begins) - text.begin());
}

/// Returns the position of the character before `at`.
size_t Before(std::string_view text, size_t at)
{
    while (at > 0 && !Begins(text[--at])) { }
    return at;
}

/// Converts a distance in bytes from the end of a text to an index. If that is inside a character, returns the start of the next one.
size_t FromEnd(std::string_view text, size_t behind)
{
    size_t at = text.size() - std::min(behind, text.size());
    while (at < text.size() && !Begins(text[at]))
        ++at;
    return at;
}

/// Returns whether Enter inserts a line break. It doesn't if `entered` has a handler, even if the field shows several lines.
bool BreaksLines(const Input& field) { return field.lines > 1 && !field.entered; }

/// Returns a typed or pasted text in a form that fits into a field. Tabs become spaces between words, and so do line breaks unless
/// `breaksLines` is set.
std::string Fitting(std::string_view typed, bool breaksLines)
{
    std::string text;
    bool isApart = false;
    const auto isBlank = [](char c) { return c == ' ' || c == '\n'; };
    for (const char c : typed) {
        const bool isControl = static_cast<unsigned char>(c) < ' ' && !(c == '\n' && breaksLines);
        if (isApart && !isControl && !text.empty() && !isBlank(text.back()) && !isBlank(c))
            text += ' ';
        isApart = isControl;
        if (!isControl)
            text += c;
    }
    return text;
}

/// The selected text. It lies between the anchor, where the selection began, and the caret. Both are distances in bytes from the end of the
/// text.
struct Selection {
    Ref<Input> field;
    size_t anchor = 0, caret = 0;
};

Selection selection;
bool isExtending = false; // see marking::Extend

/// The selected range of a field's text, as positions of bytes. It is empty if nothing is selected there.
struct Part {
    explicit Part(const Input& field)
    {
        if (selection.field.Get() != &field)
            return;
        from = FromEnd(field.text, std::max(selection.anchor, selection.caret));
        to = FromEnd(field.text, std::min(selection.anchor, selection.caret));
    }
    explicit operator bool() const { return from != to; }

    size_t from = 0, to = 0;
};

}

/// While this is on, keys that move the caret also select the text on its way.
void marking::Extend(bool isOn) { isExtending = isOn; }

void marking::MarkAll(const Ref<Input>& field)
{
    if (!field)
        return;
    field->Press(Key::End);
    selection = { field, field->text.size(), 0 };
}

/// Returns the selected text of the field that is being edited, but never that of a password.
std::string marking::Marked()
{
    if (!selection.field || !selection.field->HasKeys() || selection.field->secret)
        return "";
    const Part part(*selection.field);
    return selection.field->text.substr(part.from, part.to - part.from);
}

void marking::Cut()
{
    if (selection.field && Part(*selection.field))
        selection.field->Press(Key::Delete);
}

const theme::Font& Input::Face() const { return font ? *font : theme::Current().FontOf("body"); }
size_t Input::Caret() const { return FromEnd(text, behindCaret_); }
std::string Input::Shown(std::string_view part) const { return secret ? std::string(Characters(part), '*') : std::string(part); }
float Input::WidthOf(std::string_view part) const { return theme::TextWidth(Face(), Face().size, Shown(part)); }

void Input::Type(std::string_view typed)
{
    composed_.clear();
    if (typed.empty())
        return;
    const std::string before = text;
    size_t at = Caret();
    if (const Part part(*this); part) {
        text.erase(part.from, part.to - part.from);
        at = part.from;
    }
    selection = {};
    behindCaret_ = text.size() - at; // set again, because the caret may have been inside the erased selection
    for (const char c : Fitting(typed, BreaksLines(*this))) {
        if (Begins(c) && Characters(text) >= size_t(longest))
            break;
        text.insert(text.begin() + ptrdiff_t(at++), c);
    }
    if (text != before)
        changed();
}

/// Erases a part of the text, and puts the caret there.
void Input::Erase(size_t from, size_t to)
{
    if (from == to)
        return;
    behindCaret_ = text.size() - to;
    text.erase(from, to - from);
    changed();
}

void Input::Press(Key key)
{
    const Part part(*this);
    const bool isMoving = key == Key::Left || key == Key::Right || key == Key::Home || key == Key::End;
    const bool isMarking = isMoving && isExtending;
    const size_t at = Caret(), anchor = selection.field == this ? selection.anchor : text.size() - at;
    if (key != Key::Space) // for Space, Type is called afterwards with the blank, which replaces the selection
        selection = {};
    if (part && (key == Key::Erase || key == Key::Delete))
        return Erase(part.from, part.to);
    switch (key) {
    case Key::Enter: return BreaksLines(*this) ? Type("\n") : entered();
    case Key::Erase: return Erase(Before(text, at), at);
    case Key::Delete: return Erase(at, Next(text, at));
    case Key::Left: behindCaret_ = text.size() - (part && !isMarking ? part.from : Before(text, at)); break;
    case Key::Right: behindCaret_ = text.size() - (part && !isMarking ? part.to : Next(text, at)); break;
    case Key::Home: behindCaret_ = text.size(); break;
    case Key::End: behindCaret_ = 0; break;
    default: break;
    }
    if (isMarking)
        selection = { *this, anchor, behindCaret_ };
}

glm::vec2 Input::Content(float) { return { 200, std::max(30.f, float(lines) * theme::LineHeight(Face().size)) }; }

/// Returns the area of the text: inside the padding and after the caption.
layout::Rect Input::Room() const
{
    const float label = caption.empty() ? 0 : theme::TextWidth(Face(), Face().size, caption) + 14;
    return { Place().x + pad.left + label, Place().y + pad.top, Place().w - pad.left - pad.right - label,
        Place().h - pad.top - pad.bottom };
}

/// Returns the index at which each line begins. In fields with several lines, long lines are broken between words.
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

/// Returns where the character at `mark` is drawn, relative to the beginning of the text.
glm::vec2 Input::PlaceOf(const std::string& whole, size_t mark) const
{
    const std::vector<size_t> starts = Starts(whole);
    const auto line = std::ranges::upper_bound(starts, mark) - starts.begin() - 1;
    const size_t from = starts[size_t(line)];
    return { WidthOf(std::string_view(whole).substr(from, mark - from)), float(line) * theme::LineHeight(Face().size) };
}

/// Returns how far the text is scrolled so that the position `mark` stays visible.
glm::vec2 Input::Over(const std::string& whole, size_t mark) const
{
    if (!hasKeys_)
        return glm::vec2(0);
    const glm::vec2 at = PlaceOf(whole, mark);
    const float line = theme::LineHeight(Face().size);
    return glm::max(glm::vec2(lines > 1 ? 0 : at.x + 4 - Room().w, lines > 1 ? at.y + line - Room().h : 0), 0.f);
}

/// Moves the caret to the nearest position between two characters. If the player drags the mouse, selects the text in between.
void Input::OnDown(const Touch& touch)
{
    const layout::Rect screen = OnScreen(), room = Room();
    const glm::vec2 wanted = touch.at - glm::vec2(screen.x + room.x - Place().x, screen.y + room.y - Place().y) + Over(text, Caret());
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
    behindCaret_ = text.size() - best;
    const bool isMarking = touch.at != touch.start && selection.field == this && !world.Get<text::Terms>().isTouched;
    selection = { *this, isMarking ? selection.anchor : behindCaret_, behindCaret_ };
}

/// Draws the caption, and then the text or the hint, with the selection and the blinking caret.
void Input::Paint(theme::Painter& painter)
{
    const theme::Font& face = Face();
    const float line = theme::LineHeight(face.size);
    const layout::Rect room = Room();
    const float top = lines > 1 ? room.y : Place().y + (Place().h - line) / 2;
    if (!caption.empty())
        painter.DrawText(face, face.size, caption, { Place().x + pad.left, top }, "dim");
    painter.Clip({ room.x - 2, Place().y, room.w + 4, Place().h });
    if (text.empty() && composed_.empty())
        painter.DrawText(face, face.size, hint, { room.x, top }, "dim");
    const std::string whole = text.substr(0, Caret()) + composed_ + text.substr(Caret());
    const size_t end = Caret() + composed_.size();
    const glm::vec2 at = glm::vec2(room.x, top) - Over(whole, end);
    const std::vector<size_t> starts = Starts(whole);
    const Part chosen(*this);
    for (size_t i = 0; i < starts.size(); ++i) {
        std::string part = whole.substr(starts[i], i + 1 < starts.size() ? starts[i + 1] - starts[i] : whole.npos);
        std::erase(part, '\n');
        const size_t begins = std::clamp(chosen.from, starts[i], starts[i] + part.size()) - starts[i];
        const size_t ends = std::clamp(chosen.to, starts[i], starts[i] + part.size()) - starts[i];
        if (begins < ends && hasKeys_) {
            const float left = WidthOf(part.substr(0, begins)), right = WidthOf(part.substr(0, ends));
            painter.DrawFrame(theme::Current().FrameOf("marked"), { at.x + left, at.y + float(i) * line, right - left, line });
        }
        painter.DrawText(face, face.size, Shown(part), at + glm::vec2(0, float(i) * line));
    }
    const theme::Frame& mark = theme::Current().FrameOf("caret");
    const glm::vec2 typed = at + PlaceOf(whole, end);
    if (const float composed = WidthOf(composed_); composed > 0) // underlines what an input method is composing
        painter.DrawFrame(mark, { typed.x - composed, typed.y + line - 3, composed, 1.5f });
    const float beside = whole.empty() ? -2 : 1; // before the hint, or behind what is typed
    if (hasKeys_ && std::fmod(world.clock.RealNow(), 1) < .6)
        painter.DrawFrame(mark, { typed.x + beside, typed.y + 2, 2, line - 4 });
    painter.Unclip();
}
