/*
 * Decodes escaped characters in text and tests whether a screen position hits the interface. The
 * two overloads of the test work differently: one looks at a single element and the touch settings
 * of its parents, the other asks the whole interface while some elements briefly let touches
 * through.
 */
#include "core/util.h"

#include "platform/regex/regex.h"
#include "platform/ui/ui.h"

#include <charconv>

namespace M::Common::Util {

namespace {

/// Encodes a character in UTF-8.
std::string Character(uint32_t code)
{
    std::string bytes;
    if (code < 0x80)
        return { char(code) };
    // Number of bytes after the first. For 0x20AC it is 2: 0xFF00 >> 3 has the low byte 0xE0,
    // which joined with 0x20AC >> 12 gives 0xE2, and the loop adds 0x82 and 0xAC.
    const int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    // the first byte of a UTF-8 character begins with as many ones as the character has bytes
    bytes += char((0xFF00 >> (more + 1)) | (code >> 6 * more));
    for (int i = more - 1; i >= 0; --i)
        bytes += char(0x80 | (code >> 6 * i & 0x3F));
    return bytes;
}

}

std::string DecodeUTF32(std::string_view text)
{
    static const regex::Pattern escape(R"(\\U([0-9a-fA-F]{8}))");
    return escape.Replace(text, [](const regex::Match& match) {
        uint32_t code = 0;
        const std::string_view digits = match.groups[0];
        std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
        // Zero, surrogates and values above 0x10FFFF are put back as the matched text. Eight
        // hexadecimal digits fit in 32 bits, so the parsing can't overflow.
        const bool isCharacter = code != 0 && code < 0x110000 && (code < 0xD800 || code > 0xDFFF);
        return isCharacter ? Character(code) : std::string(match.text);
    });
}

bool IsOverDownUI(glm::vec2 at, const GameObject& element)
{
    const auto widget = element.Find<Widget>();
    // The walk starts at the widget itself, so one ancestor that lets touches through rules out
    // everything below it.
    for (Ref<Widget> around = widget; around; around = around->Parent()) {
        if (around->touch == Touchable::Through)
            return false;
    }
    return widget && element.ActiveInScene() && widget->OnScreen().Has(at);
}

bool IsOverDownUI(glm::vec2 at, const std::vector<Ref<GameObject>>& ignored)
{
    const auto ui = TheWorld().Find<Ui>();
    if (!ui)
        return false;
    std::vector<std::pair<Ref<Widget>, Touchable>> passed;
    // Only widgets that are changed here are remembered. A duplicate in the list is skipped the
    // second time, so the restoring loop can't write back Through by mistake.
    for (const Ref<GameObject>& each : ignored)
        if (const auto widget = each ? each->Find<Widget>() : nullptr; widget && widget->touch != Touchable::Through)
            passed.emplace_back(widget, std::exchange(widget->touch, Touchable::Through));
    const bool isFree = ui->IsFree(at);
    for (const auto& [widget, touch] : passed)
        widget->touch = touch;
    return !isFree;
}

}
