#include "game/func.h"

#include "core/gameconfig.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "core/prefs.h"
#include "core/scene/scenodeextensions.h"
#include "core/theworld.h"
#include "data/texts/language.h"
#include "game/singleton.h"
#include "platform/digest/digest.h"
#include "platform/regex/regex.h"
#include "platform/store/folder.h"
#include "platform/ui/widgets.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

#include <charconv>
#include <fstream>

using M::Language;

namespace {

constexpr int64_t Minute = 60, Hour = 3600, Day = 86400;

/// Returns the text with this number in the player's language.
std::string Text(int32_t id) { return Language::DebugGet(id); }

/// Removes the last character, which in UTF-8 can have several bytes.
void DropLastCharacter(std::string& text)
{
    while (!text.empty() && (text.back() & 0xC0) == 0x80)
        text.pop_back();
    if (!text.empty())
        text.pop_back();
}

/// Returns all components of this class in an object and its children.
template <class T>
std::vector<Ref<T>> AllIn(Ref<GameObject> object)
{
    return object ? object->FindAll<T>(Look::Everywhere) : std::vector<Ref<T>>();
}

}

// Colours.

void Func::SetGrey(Ref<GameObject> object, bool grey, bool, bool rankText)
{
    if (!object)
        return;
    if (grey && rankText) {
        if (const Ref<Widget> whole = object->Find<Widget>())
            whole->grey = true;
        return;
    }
    for (const auto& widget : AllIn<Widget>(object)) // children that were greyed separately are restored as well
        if (!grey || AllIn<Label>(widget->object).empty())
            widget->grey = grey;
}

void Func::SetColor(Ref<GameObject> object, uint32_t color)
{
    const theme::Color wanted = UInt32ToColor(color);
    for (const auto& image : AllIn<Image>(object))
        image->tint = wanted;
    for (const auto& label : AllIn<Label>(object))
        label->color = wanted.Write();
}

theme::Color Func::UInt32ToColor(uint32_t value)
{
    const auto part = [&](int shift) { return float(value >> shift & 0xFF) / 255; };
    return { part(24), part(16), part(8), part(0) };
}

theme::Color Func::Obj2Color(std::string_view text)
{
    if (text.find("0x") != text.npos)
        text.remove_prefix(2);
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    return UInt32ToColor(error == std::errc() && end == text.data() + text.size() ? value : 0);
}

const std::vector<theme::Color>& Func::getPetColor()
{
    static const std::vector<theme::Color> colors { UInt32ToColor(0x115544FF), UInt32ToColor(0x115544FF), UInt32ToColor(0x3355AAFF),
        UInt32ToColor(0x7711BBFF), UInt32ToColor(0xDD5500FF), UInt32ToColor(0xFB9997FF), UInt32ToColor(0xFB9997FF) };
    return colors;
}

const std::vector<theme::Color>& Func::GotoPetColor()
{
    static const std::vector<theme::Color> colors { UInt32ToColor(0xCC7722FF), UInt32ToColor(0x000000FF) };
    return colors;
}

std::string Func::ColorQuality(int32_t quality)
{
    static constexpr std::array codes { "#E2FFBB", "#60FF78", "#A5ACFF", "#FF3ED9", "#F7FF43", "#FF513D", "#e16f6f" };
    return codes[size_t(std::clamp(quality, 0, int32_t(codes.size()) - 1))];
}

std::string Func::ColorQuality(std::string_view text, int32_t quality)
{
    return fmt::format("<color={}>{}</color>", ColorQuality(quality), text);
}

// Numbers and texts.

std::string Func::NumbStr2String(const std::string& value, int32_t dec)
{
    std::string digits = value;
    if (std::erase(digits, ',') > 0 && value.find('.') == value.npos)
        return value;
    const size_t point = digits.find('.');
    try {
        if (point == digits.npos) // an integer keeps all its digits, as it isn't converted to a double
            return fmt::format("{}{}{}", values::ParseLong(digits), dec > 0 ? "." : "", std::string(size_t(std::max(dec, 0)), '0'));
        return values::Fixed(values::ParseDouble(digits), dec >= 0 ? dec : int32_t(digits.size() - point - 1));
    } catch (const std::exception&) {
        spdlog::error("NaN:{}", value);
        return "NaN:" + value;
    }
}

namespace {

/// A unit for large numbers, such as "K" for 1000.
struct Unit {
    int64_t size;
    std::string word;
};

/// Returns the largest unit that a number reaches. Chinese counts in steps of ten thousand, English in steps of a thousand.
Unit UnitOf(double num)
{
    const std::string counted = Language::DebugGet("12/step", {}); // 1000 in English, 10000 in Chinese
    const int64_t step = counted.empty() ? 10'000 : values::ParseLong(counted);
    return num >= double(step * step) ? Unit { step * step, Text(13) } : Unit { step, Text(12) }; // "M", "K"
}

}

std::string Func::NumAddUint(double num)
{
    if (num < 1e5)
        return values::Shown(num);
    const Unit unit = UnitOf(num);
    return values::Fixed(num / double(unit.size), 1) + unit.word;
}

std::string Func::NumAddUintComm(double num)
{
    if (num < 1e4)
        return values::Shown(num);
    const Unit unit = UnitOf(num);
    const int64_t tenths = values::ToWhole<int64_t>(num) / (unit.size / 10);
    const std::string shown = tenths % 10 ? fmt::format("{}.{}", tenths / 10, tenths % 10) : std::to_string(tenths / 10);
    return shown + unit.word;
}

std::string Func::Discount(const std::string& tenths, int32_t text)
{
    return Language::DebugGet(text, { tenths, int64_t(std::lround(100 - 10 * values::ParseDouble(tenths))) });
}

int32_t Func::GetLength(std::string_view text)
{
    int32_t length = 0;
    for (const char byte : text) {
        const auto first = static_cast<unsigned char>(byte);
        if (first < 0x80)
            // the server's rule for the length of names converts other characters to '?', so a real '?' counts 2 as well
            length += byte == '?' ? 2 : 1;
        else if (first >= 0xC0)
            length += first >= 0xF0 ? 4 : 2;
    }
    return length;
}

std::string Func::StringReplace(const std::string& text, const std::vector<std::string>& replacements, char change)
{
    const auto pieces = values::SplitAll(text, change);
    if (pieces.size() < 2)
        return text;
    std::string result;
    for (size_t i = 0; i < pieces.size(); ++i)
        result += pieces[i] + (i < replacements.size() ? replacements[i] : "");
    return result;
}

std::string Func::StrToMD5(std::string_view text) { return digest::Md5(text); }

bool Func::isMobile(std::string_view text)
{
    static const regex::Pattern pattern(R"(^1[3456789][0-9]{9}\z)");
    return pattern.In(text);
}

json::object Func::initAddProperty()
{
    json::object none;
    for (const char* name : { "heroAtkAdd", "heroCrit", "heroCritDamage", "towerAtkAdd", "towerAtkSpeedAdd", "fairyAtkAdd",
             "fairyAtkSpeedAdd", "sparDownChance" })
        none[name] = 0;
    return none;
}

// Durations.

std::string Func::dateFormat(std::string_view format, int64_t time, bool onlyShowDay, bool showBefor)
{
    time = std::max<int64_t>(time, 0); // a countdown that has ended shows 0 until its screen is updated
    int64_t days = time / Day, hours = time % Day / Hour, minutes = time % Hour / Minute, seconds = time % Minute;
    if (format == "about") {
        if (time < Minute || (days == 0 && hours == 0 && minutes == 0))
            return Text(142); // "just now"
        const std::string largest = days ? std::to_string(days) + Text(137) // " d "
            : hours                      ? std::to_string(hours) + Text(139) // " h "
                                         : std::to_string(minutes) + Text(140); // " min "
        return largest + (showBefor ? Text(138) : ""); // "ago"
    }
    const bool noDays = format == "xx:xx:xx" || format == "h:m:s" || format == "h:m" || format == "xx:xx" || format == "xx";
    const bool noHours = format == "xx:xx" || format == "xx", noMinutes = format == "xx", noSeconds = format == "h:m";
    std::string text;
    if (!noDays || onlyShowDay) {
        if (time < Day)
            return dateFormat("h:m:s", time);
        text = std::to_string(days) + Text(136); // " d "
    } else {
        hours += days * 24;
    }
    const auto show = [&](int64_t& value, int64_t* next, bool hidden) {
        if (!hidden && !onlyShowDay)
            text += fmt::format("{:02}:", value);
        else if (next)
            *next += value * 60;
    };
    show(hours, &minutes, noHours);
    show(minutes, &seconds, noMinutes);
    show(seconds, nullptr, noSeconds);
    DropLastCharacter(text); // removes the last colon, or the blank after the word for days
    return text;
}

std::string Func::dateFormatDay(int64_t time)
{
    time = std::max<int64_t>(time, 0);
    const int64_t days = time / Day, hours = time % Day / Hour, minutes = time % Hour / Minute, seconds = time % Minute;
    if (days > 0)
        return fmt::format("{}{}{}{}", days, Text(137), hours, Text(143)); // " d ", " h "
    if (hours > 0)
        return fmt::format("{}{}{}{}", hours, Text(143), minutes, Text(144)); // " h ", " min "
    if (minutes > 0)
        return fmt::format("{}{}{}{}", minutes, Text(144), seconds, Text(145)); // " min ", " s"
    return std::to_string(seconds) + Text(145); // " s"
}

std::string Func::LeaveTip(int32_t timeLogin)
{
    const int32_t passed = Singleton::Instance()->curServerTime() - timeLogin;
    if (passed < 2 * Minute)
        return Text(414); // "A moment ago"
    if (passed < 365 * Day)
        return Text(13039) + dateFormat("about", passed); // "Offline "
    const DateTime time = GetTime(timeLogin);
    return fmt::format("{}-{}-{}", time.year, time.month, time.day);
}

// Dates.

DateTime Func::GetTime(int64_t timeStamp) { return DateTime::FromSeconds(timeStamp + GameConfig::TIMEZONE * Hour); }

int64_t Func::ConvertDateTime2Long(const DateTime& time) { return time.Seconds() - GameConfig::TIMEZONE * Hour; }

int64_t Func::GetServerUnixTimestamp()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    const DateTime time = GetTime(now);
    return now - time.hour * Hour - time.minute * Minute - time.second;
}

int64_t Func::getLocalTimeStamp() { return static_cast<int64_t>(TheWorld().clock.WallNow()); }
int64_t Func::GetUnixTimestamp() { return static_cast<int64_t>(TheWorld().clock.WallNow() * 1000); } // in milliseconds

int64_t Func::GetCurDateZero()
{
    DateTime today = DateTime::FromStamp(getLocalTimeStamp());
    today.hour = today.minute = today.second = 0;
    return today.Stamp();
}

std::string Func::WeekDayToString(int32_t day) { return Text(day >= 1 && day <= 6 ? 9029 + day : 9036); } // "Monday" … "Sunday"

// Objects on screens.

namespace {

/// Sends whether a full screen covers what is behind it. The town, its crowd, the main screen and the marquee listen.
struct Background {
    explicit Background(World&) { }
    Signal<bool> shown;
};

/// Finds all functions with that name in the components of an object.
std::vector<std::pair<Ref<Component>, const Operation*>> Receivers(const Ref<GameObject>& object, const std::string& operation)
{
    std::vector<std::pair<Ref<Component>, const Operation*>> found;
    if (operation.empty())
        return found;
    for (const auto& component : object->FindAll<Component>(Look::Everywhere)) {
        if (component->object != object)
            break; // the list continues with components of child objects
        if (const Operation* known = Class::Of(*component).FindOperation(operation))
            found.emplace_back(component, known);
    }
    return found;
}

/// Returns a function that calls this operation in all components that have it.
auto Teller(const Ref<GameObject>& object, const std::string& operation)
{
    return [receivers = Receivers(object, operation)](auto... value) {
        const std::vector<json::value> values { value... };
        for (const auto& [component, operation] : receivers) {
            if (component)
                operation->Call(*component, values);
        }
    };
}

}

void Func::SetScenodeLayer(GameObject& object, int32_t layerIndex) { ScenodeExtensions::SetLayerRecursively(object, layerIndex); }

void Func::closeSceneBG(bool isShow) { SceneBG()(isShow); }
Signal<bool>& Func::SceneBG() { return TheWorld().Get<Background>().shown; }

glm::vec2 Func::SetCurrTipInfoPosition(glm::vec2 canvas, glm::vec2 box, glm::vec2 at)
{
    for (int i = 0; i < 2; ++i) {
        if (at[i] - box[i] / 2 < -canvas[i] / 2)
            at[i] = (box[i] - canvas[i]) / 2;
        else if (at[i] + box[i] / 2 > canvas[i] / 2)
            at[i] = (canvas[i] - box[i]) / 2;
    }
    return at;
}

void Func::TweenValueTo(
    Ref<GameObject> object, float from, float to, float time, float delayTime, const std::string& updataFunc, const std::string& tweenEnd)
{
    object->world.tweens.Value(*object, from, to, time, Teller(object, updataFunc))
        .With(Ease::Linear)
        .Delay(delayTime)
        .Then(*object, Teller(object, tweenEnd));
}

void Func::TweenTo(Ref<GameObject> object, float delayTime, float time, glm::vec2 to, const std::string& moveToEnd,
    Ref<GameObject> listener, const std::string& onStart)
{
    const Ref<GameObject> heard = listener ? listener : object;
    const auto step = [object, to, began = false, from = glm::vec2(), start = Teller(heard, onStart)](float share) mutable {
        const Ref<Widget> widget = object->Find<Widget>();
        const glm::vec2 now = widget ? widget->shift : glm::vec2(object->transform->position);
        if (!std::exchange(began, true)) {
            from = now;
            start();
        }
        const glm::vec2 at = from + (to - from) * share;
        if (widget)
            widget->shift = at;
        else
            object->transform->position = { at, object->transform->position.z };
    };
    object->world.tweens.Value(*object, 0, 1, time, step).With(Ease::Linear).Delay(delayTime).Then(*heard, Teller(heard, moveToEnd));
}

// Files and keys.

void Func::CreateText(const std::string& path, const std::string& info, bool add)
{
    const auto file = TheWorld().Get<store::Folder>().Path() / path;
    std::ofstream out(file, add ? std::ios::app : std::ios::trunc);
    out << info << '\n';
    if (!out.flush())
        throw std::runtime_error("cannot write " + file.string());
}

std::string Func::GetGamePrefsSessionKey() { return fmt::format("SessionKey{}", GlobalData::I()->channelID()); }
