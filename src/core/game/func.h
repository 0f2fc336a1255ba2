#pragma once

#include "core/awards.h"
#include "core/datetime.h"
#include "platform/gameobject.h"
#include "platform/signal.h"
#include "platform/ui/theme.h"
#include "platform/values/numbers.h"

#include <glm/vec2.hpp>

/// What many screens need to show things: colours of qualities, short numbers, durations and dates, awards.
/// Words such as "day" come from the texts, in the player's language.
class Func {
public:
    // Colours.

    /// Greys a part of a screen, or restores all that is in it. It can still be touched. None is ignored.
    /// `black` has no effect, because there is only one grey. If `rankText` is false, texts and their parents keep their colours.
    static void SetGrey(Ref<GameObject> object, bool grey, bool black = true, bool rankText = true);
    /// Gives all pictures and texts in it one colour, 0xRRGGBBAA.
    static void SetColor(Ref<GameObject> object, uint32_t color);
    static theme::Color UInt32ToColor(uint32_t value);
    /// "0xff8800ff", or what it stands for; anything else is transparent black.
    static theme::Color Obj2Color(std::string_view text);
    static theme::Color Obj2Color(uint32_t value) { return UInt32ToColor(value); }
    static const std::vector<theme::Color>& getPetColor();
    static const std::vector<theme::Color>& GotoPetColor();
    /// The colour of a quality from 0 to 6, as tags write it.
    static std::string ColorQuality(int32_t quality);
    static std::string ColorQuality(std::string_view text, int32_t quality);

    // Numbers and texts.

    /// With so many decimals, or with those it has. A text with a comma stays as it is.
    static std::string NumbStr2String(const std::string& value, int32_t dec = -1);
    template <class Number>
        requires std::is_arithmetic_v<Number>
    static std::string Obj2StringNumber(Number value, int32_t dec = -1)
    {
        if constexpr (std::is_integral_v<Number>)
            return NumbStr2String(std::to_string(value), dec);
        else
            return dec < 0 ? values::Shown(value) : values::Fixed(value, dec);
    }
    static std::string Obj2StringNumber(const std::string& value, int32_t dec = -1) { return NumbStr2String(value, dec); }
    /// From 100,000 on in the units of the language, with one decimal: 3.9M, or 386.4 ten thousands.
    static std::string NumAddUint(double num);
    /// The same from 10,000 on. It never promises more than there is: 19,999 are 19.9K.
    static std::string NumAddUintComm(double num);
    /// How wide a text is: characters beyond ASCII count 2.
    static int32_t GetLength(std::string_view text);
    /// Puts the replacements where '#' stands.
    static std::string StringReplace(const std::string& text, const std::vector<std::string>& replacements, char change = '#');
    static std::string StrToMD5(std::string_view text);
    static bool isMobile(std::string_view text);
    /// The bonuses of the tower games, each 0.
    static json::object initAddProperty();

    // Durations, in seconds: "h:m:s", "h:m", "xx:xx", "xx", "about", or with days ("d/h/m/s").

    static std::string dateFormat(std::string_view format, int64_t time, bool onlyShowDay = false, bool showBefor = false);
    /// The two largest units: "2d 5h".
    static std::string dateFormatDay(int64_t time);
    /// How long ago somebody was there.
    static std::string LeaveTip(int32_t timeLogin);

    // Dates. Stamps are seconds since 1970 UTC.

    /// On the server's wall.
    static DateTime GetTime(int64_t timeStamp);
    static DateTime GetTime(const std::string& timeStamp) { return GetTime(values::ParseInt(timeStamp)); }
    /// The stamp of a date on that wall.
    static int64_t ConvertDateTime2Long(const DateTime& time);
    /// When the server's current day began.
    static int64_t GetServerUnixTimestamp();
    /// Now, in seconds and in milliseconds, and when today began, by the device.
    static int64_t getLocalTimeStamp();
    static int64_t GetUnixTimestamp();
    static int64_t GetCurDateZero();
    static DateTime StampToDateTime(const std::string& timeStamp) { return DateTime::FromStamp(values::ParseLong(timeStamp)); }
    static int64_t DateTimeToStamp(const DateTime& time) { return time.Stamp(); }
    static int32_t ConvertDateTimeInt(const DateTime& time) { return static_cast<int32_t>(time.Stamp()); }
    static int32_t DayInterval(int64_t t1, int64_t t2) { return static_cast<int32_t>((t1 - t2) / 86400); }
    /// 0 and 7 are Sunday.
    static std::string WeekDayToString(int32_t day);
    static std::string WeekDayToString(const DateTime& time) { return WeekDayToString(time.DayOfWeek()); }

    // Things on screens.

    /// Puts an object, and all below it, on a display layer.
    static void SetScenodeLayer(GameObject& object, int32_t layerIndex);
    /// Shows or hides what lies behind a screen that fills the display. Whoever lies there listens.
    static void closeSceneBG(bool isShow = false);
    static Signal<bool>& SceneBG();
    /// Moves a box so that it stays inside the canvas; both are centred.
    static glm::vec2 SetCurrTipInfoPosition(glm::vec2 canvas, glm::vec2 box, glm::vec2 at);
    /// Runs a number over time and tells it to the object's operation of that name; then tells the end.
    static void TweenValueTo(Ref<GameObject> object, float from, float to, float time, float delayTime, const std::string& updataFunc,
        const std::string& tweenEnd);
    /// Moves an object, and tells the start and the end to its operations, or to those of another object.
    static void TweenTo(Ref<GameObject> object, float delayTime, float time, glm::vec2 to, const std::string& moveToEnd,
        Ref<GameObject> listener = {}, const std::string& onStart = "");

    // Awards.

    /// Currencies come as the items that stand for them.
    static std::vector<AwardItem> GetAwardItems(std::string_view awards);
    static int32_t getItemIdByuType(std::string_view type);
    /// The row of an item ("i"), a piece of equipment ("e") or a hero ("p", "pp"); none for anything else.
    static Any getDataOnce(std::string_view type, int32_t id);
    static std::string GetURL_Ico(std::string_view type, int32_t id);
    /// A currency's picture and amount, for a label: "gold:500".
    static std::string MoneyItemToIcon(std::string_view money, int32_t size, std::string_view mid = "", bool isChangeNum = true);
    /// The entries that are meant for the main role's career.
    static std::vector<std::string> GetAwardSubEquipList(std::string_view award);
    static std::string GetAwardSubEquipString(std::string_view award);

    // Files and keys.

    /// Writes a line into a file of the game's folder, behind the others or alone.
    static void CreateText(const std::string& path, const std::string& info, bool add);
    /// Where the session key of this channel is kept.
    static std::string GetGamePrefsSessionKey();
};
