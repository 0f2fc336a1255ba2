#include "testing/faults.h"

#include "platform/media.h"
#include "platform/text/terms.h"
#include "platform/world.h"
#include "platform/ui/fonts.h"
#include "platform/ui/list.h"
#include "platform/ui/painter.h"
#include "platform/ui/templatefile.h"
#include "platform/ui/ui.h"

#include <fmt/format.h>

#include <set>
#include <unordered_map>

namespace {

using layout::Rect;
using theme::Drawn;

// ---- The templates of elements ----

/// The element of a template from which an object was made.
struct Origin {
    Ref<const GameObject> object;
    const std::string* place; // file and line of the template, such as "Options.xml:12"
    const std::string* meant; // the kinds of faults that the template allows
    const std::string* templateName; // if the object is the template's root
};

std::unordered_map<uint32_t, Origin>& Origins()
{
    static std::unordered_map<uint32_t, Origin> origins;
    return origins;
}

/// Returns a permanent copy of a text, since templates may be read again. There are only a few thousand different ones.
const std::string* Copied(const std::string& text)
{
    static std::set<std::string, std::less<>> texts;
    return &*texts.insert(text).first;
}

// ---- Rectangles ----

/// Returns the area that two rectangles share.
Rect Common(const Rect& a, const Rect& b)
{
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return { x, y, std::max(0.f, std::min(a.x + a.w, b.x + b.w) - x), std::max(0.f, std::min(a.y + a.h, b.y + b.h) - y) };
}

float Area(const Rect& box) { return box.w * box.h; }

/// Returns how far the first rectangle extends beyond the second.
float Beyond(const Rect& inner, const Rect& outer)
{
    return std::max({ outer.x - inner.x, outer.y - inner.y, inner.x + inner.w - outer.x - outer.w, inner.y + inner.h - outer.y - outer.h });
}

/// Returns the box of the letters, which is lower than that of their line.
Rect LettersOf(const Drawn& text) { return { text.box.x, text.box.y + text.box.h * .2f, text.box.w, text.box.h * .65f }; }

// ---- Texts ----

/// Returns whether a text contains a number such as "8.700001", the sum of floats that wasn't rounded.
bool HasLongDecimals(std::string_view text)
{
    constexpr size_t most = 3;
    for (size_t point = text.find('.', 1); point != text.npos; point = text.find('.', point + 1)) {
        const size_t end = std::min(text.find_first_not_of("0123456789", point + 1), text.size());
        if (std::isdigit(uint8_t(text[point - 1])) && end - point - 1 > most)
            return true;
    }
    return false;
}

/// Returns whether a text isn't meant for players: a key such as "mail/empty", the mark of a missing text (see text::Terms), or a
/// placeholder without its argument, as in "{0} days".
bool IsRaw(std::string_view text)
{
    if (text.find("|?") != text.npos)
        return true;
    if (const size_t open = text.find('{');
        open != text.npos && open + 2 < text.size() && std::isdigit(text[open + 1]) && text[open + 2] == '}')
        return true;
    const size_t slash = text.find('/');
    return slash != text.npos && slash > 1 && slash + 2 < text.size() && std::islower(text[0]) && std::islower(text[slash + 1])
        && text.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789-_/") == text.npos;
}

/// Returns whether a text contains Chinese letters, or Chinese punctuation such as "：" and "【".
bool HasChinese(std::string_view text)
{
    for (size_t i = 0; i + 1 < text.size(); ++i) {
        const auto lead = uint8_t(text[i]), next = uint8_t(text[i + 1]);
        if ((lead >= 0xe3 && lead <= 0xe9) || (lead == 0xef && (next == 0xbc || next == 0xbd)))
            return true;
    }
    return false;
}

/// Returns whether a text contains English: four words in a row. Fewer can be a name.
bool IsEnglish(std::string_view text)
{
    int32_t words = 0;
    bool isInWord = false;
    for (const char letter : text) {
        if (std::isalpha(uint8_t(letter)) || letter == '\'') {
            words += !std::exchange(isInWord, true);
            if (words == 4)
                return !HasChinese(text);
        } else {
            isInWord = false;
            if (letter != ' ')
                words = 0;
        }
    }
    return false;
}

/// Returns whether a label was cut off for lack of space. It then ends in an ellipsis that its text doesn't have there.
bool IsCut(const Label& label, std::string_view drawn)
{
    if (!drawn.ends_with("…"))
        return false;
    std::string whole;
    for (const TextPiece& piece : ReadPieces(label.text, "", 10))
        whole += piece.text;
    return whole.find(drawn) == whole.npos;
}

/// Returns whether players can click, type into or move this element.
bool IsControl(const Widget& widget)
{
    return widget.click || dynamic_cast<const Button*>(&widget) || dynamic_cast<const Toggle*>(&widget)
        || dynamic_cast<const Input*>(&widget) || dynamic_cast<const Slider*>(&widget);
}

/// Checks all elements in the order in which they are drawn.
class Examination {
public:
    explicit Examination(Ui& ui)
        : screen_ { 0, 0, ui.w.points, ui.h.points }
        , isChinese_(ui.world.Get<text::Terms>().language.starts_with("zh"))
    {
    }

    /// Checks one thing that is drawn.
    void See(const Drawn& drawn)
    {
        if (drawn.alpha < .1f)
            return;
        switch (drawn.kind) {
        case Drawn::Kind::Widget: return SeeWidget(drawn);
        case Drawn::Kind::Frame: return SeeFrame(drawn);
        case Drawn::Kind::Picture: return SeePicture(drawn);
        case Drawn::Kind::Text: return SeeText(drawn);
        case Drawn::Kind::Live: return Fill(*drawn.widget);
        }
    }

    /// Returns all faults, including the buttons in which nothing was drawn.
    std::vector<std::string> Finish()
    {
        for (const auto& [button, isFilled] : buttons_)
            if (!isFilled)
                Report(*button, "empty", "has neither text nor picture");
        return std::move(faults_);
    }

private:
    struct Text {
        const Widget* by;
        Rect box;
        std::string text;
    };

    /// Notes where a widget lies. If it is a control, checks that the player can reach it.
    void SeeWidget(const Drawn& drawn)
    {
        const Widget& widget = *drawn.widget;
        boxes_[&widget] = drawn.box;
        if (dynamic_cast<const Button*>(&widget))
            buttons_.emplace_back(&widget, false);
        if (IsControl(widget) && !IsScrolled(widget))
            CheckPlace(widget, drawn.box, "can't be reached: it lies");
    }

    /// Forgets the texts that an opaque frame covers.
    void SeeFrame(const Drawn& drawn)
    {
        if (drawn.frame->fill.empty())
            return;
        float alpha = 1;
        for (const theme::Color& color : theme::Current().RampOf(drawn.frame->fill))
            alpha = std::min(alpha, color.a);
        Cover(drawn, alpha);
    }

    /// Forgets the texts that something opaque covers, because later texts may lie there.
    void Cover(const Drawn& drawn, float alpha)
    {
        const Rect covered = Common(drawn.box, drawn.clip);
        if (alpha * drawn.alpha >= .5f)
            std::erase_if(texts_, [&](const Text& text) { return Area(Common(text.box, covered)) > Area(text.box) * .6f; });
    }

    /// Reports a picture that doesn't exist.
    void SeePicture(const Drawn& drawn)
    {
        Fill(*drawn.widget);
        if (dynamic_cast<const Backdrop*>(drawn.widget))
            Cover(drawn, 1);
        const std::string name(drawn.text);
        if (media::Find(name).empty() && !theme::Current().FindShape(name) && !theme::Current().HasBackdrop(name))
            Report(*drawn.widget, "picture", fmt::format("there is no picture \"{}\"", name));
    }

    /// Reports a text that isn't meant for players, is in the wrong language, is cut off or lies at a wrong place.
    void SeeText(const Drawn& drawn)
    {
        const Widget& widget = *drawn.widget;
        Fill(widget);
        if (drawn.text.find_first_not_of(' ') == drawn.text.npos)
            return;
        if (IsRaw(drawn.text))
            Report(widget, "text", fmt::format("shows the key \"{}\" instead of a text", drawn.text));
        if (HasLongDecimals(drawn.text))
            Report(widget, "number", fmt::format("\"{}\" isn't rounded", drawn.text));
        if (theme::LacksLetters(*drawn.font, std::string(drawn.text)))
            Report(widget, "letter", fmt::format("the fonts lack a letter of \"{}\"", drawn.text));
        const Rect letters = LettersOf(drawn), seen = Common(letters, drawn.clip);
        if (Area(seen) == 0)
            return;
        if (isChinese_ ? IsEnglish(drawn.text) : HasChinese(drawn.text))
            Report(widget, "language", fmt::format("\"{}\" is in the wrong language", drawn.text));
        const bool isScrolled = IsScrolled(widget);
        const auto* label = dynamic_cast<const Label*>(&widget);
        if ((label && IsCut(*label, drawn.text)) || (!isScrolled && Area(seen) < Area(letters) * .9f))
            Report(widget, "cut", fmt::format("\"{}\" is cut off", drawn.text));
        else
            CheckPlace(widget, letters, fmt::format("\"{}\" lies", drawn.text), 1);
        CheckOverlap({ &widget, seen, std::string(drawn.text) });
    }

    /// Reports a text that lies over earlier ones.
    void CheckOverlap(Text text)
    {
        for (const Text& other : texts_) {
            const Rect common = Common(text.box, other.box);
            if (other.by != text.by && common.w > 3 && common.h > 3)
                Report(*text.by, "over", fmt::format("\"{}\" lies over \"{}\" of {}", text.text, other.text, NameOf(*other.by)), other.by);
        }
        texts_.push_back(std::move(text));
    }

    /// Reports an element outside the screen, or outside the nearest frame around it. An element that hangs on a corner may stick out of
    /// the frame, but not lie beside it.
    void CheckPlace(const Widget& widget, const Rect& box, std::string_view what, float room = 4)
    {
        if (IsReported(widget))
            return;
        if (!IsScrolled(widget) && Beyond(box, screen_) > 4 && Area(Common(box, screen_)) < Area(screen_) * .9f) {
            outside_.push_back(&widget);
            return Report(widget, "outside", fmt::format("{} outside the screen", what));
        }
        const bool isText = room < 4; // a text mustn't leave the frame of its own button either
        bool isHung = !isText && widget.at.free;
        for (Ref<Widget> around = isText ? widget.object->Find<Widget>() : widget.Parent(); around; around = around->Parent()) {
            if (dynamic_cast<const ScrollView*>(around.Get()))
                return; // the player can scroll to it
            const auto known = boxes_.find(around.Get());
            if (around->frame && !around->frame->fill.empty() && known != boxes_.end()) {
                if (isHung ? Area(Common(box, known->second)) > 0 : Beyond(box, known->second) <= room)
                    return;
                outside_.push_back(&widget);
                return Report(widget, "outside", fmt::format("{} outside of {}", what, NameOf(*around)));
            }
            isHung |= around->at.free;
        }
    }

    /// Whether this widget, or one around it, was reported already.
    bool IsReported(const Widget& widget) const
    {
        return std::ranges::any_of(outside_, [&](const Widget* outer) { return IsIn(widget, *outer); });
    }

    /// Whether a widget is in a list or another scrolling view, so that the player can bring it into sight.
    static bool IsScrolled(const Widget& widget)
    {
        for (Ref<Widget> around = widget.Parent(); around; around = around->Parent())
            if (dynamic_cast<const ScrollView*>(around.Get()))
                return true;
        return false;
    }

    /// Notes that the buttons around a widget aren't empty.
    void Fill(const Widget& widget)
    {
        for (auto button = buttons_.rbegin(); button != buttons_.rend(); ++button)
            if (!button->second && IsIn(widget, *button->first))
                button->second = true;
    }

    /// Returns whether a widget is `outer` or lies within it.
    static bool IsIn(const Widget& widget, const Widget& outer)
    {
        if (&widget == &outer)
            return true;
        const Ref<Widget> parent = widget.Parent();
        return parent && IsIn(*parent, outer);
    }

    /// Returns the view, the id and the template's line of a widget, for messages.
    static std::string NameOf(const Widget& widget)
    {
        std::string view, place;
        for (Ref<GameObject> each = widget.object; each; each = each->transform->Parent()) {
            if (const auto origin = Origins().find(each->Id()); place.empty() && origin != Origins().end())
                place = *origin->second.place;
            if (each->Find<View>()) {
                view = each->name + "/";
                break;
            }
        }
        return fmt::format("{}{} ({})", view, widget.object->name, place.empty() ? "made by code" : place);
    }

    /// Returns whether a template allows this kind of fault for the widget, or for one around it.
    static bool IsMeant(const Widget& widget, std::string_view kind)
    {
        for (Ref<Widget> each = widget.object->Find<Widget>(); each; each = each->Parent())
            if (const auto origin = Origins().find(each->object->Id());
                origin != Origins().end() && origin->second.meant->find(kind) != std::string::npos)
                return true;
        return false;
    }

    /// Adds a fault, unless the template of the widget or of the `other` one allows it.
    void Report(const Widget& widget, std::string_view kind, std::string_view what, const Widget* other = nullptr)
    {
        if (!IsMeant(widget, kind) && !(other && IsMeant(*other, kind)))
            faults_.push_back(fmt::format("{}: {}", NameOf(widget), what));
    }

    const Rect screen_;
    const bool isChinese_;
    std::unordered_map<const Widget*, Rect> boxes_;
    std::vector<std::pair<const Widget*, bool>> buttons_; // the buttons so far, and whether something is drawn in each
    std::vector<const Widget*> outside_;
    std::vector<Text> texts_; // the texts that are visible so far
    std::vector<std::string> faults_;
};

}

void RememberOrigins()
{
    onTemplateMade = [nextSweep = size_t(10'000)](const GameObject& object, const TemplateElement& element) mutable {
        Origins()[object.Id()] = { object, Copied(element.place), Copied(element.meant), Copied(element.templateName) };
        if (Origins().size() < nextSweep)
            return;
        // Forgets destroyed objects now and then, since long tours make millions.
        std::erase_if(Origins(), [](const auto& each) { return !each.second.object; });
        nextSweep = std::max(nextSweep, 2 * Origins().size());
    };
}

int32_t CountSeen(Ui& ui, const View& view)
{
    int32_t seen = 0;
    theme::Painter painter([&](const Drawn& drawn) {
        if (drawn.alpha < .6f || (drawn.kind != Drawn::Kind::Text && drawn.kind != Drawn::Kind::Picture))
            return;
        Ref<Widget> widget = drawn.widget->object->Find<Widget>();
        while (widget && widget.Get() != &view)
            widget = widget->Parent();
        seen += bool(widget);
    });
    ui.DrawAll(painter);
    return seen;
}

std::string TemplateOf(const GameObject& object)
{
    const auto origin = Origins().find(object.Id());
    return origin == Origins().end() ? "" : *origin->second.templateName;
}

std::vector<std::string> FindFaults(Ui& ui)
{
    ui.LayOut();
    Examination examination(ui);
    theme::Painter painter([&](const Drawn& drawn) { examination.See(drawn); });
    ui.DrawAll(painter);
    return examination.Finish();
}
