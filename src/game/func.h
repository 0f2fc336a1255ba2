#pragma once

#include "core/awards.h"
#include "core/datetime.h"
#include "platform/gameobject.h"
#include "platform/signal.h"
#include "platform/ui/theme.h"
#include "platform/values/numbers.h"

#include <glm/vec2.hpp>

/// Functions with which many screens show things: colours of qualities, short numbers, durations and dates, rewards. Words such as "day"
/// are in the player's language.
class Func {
public:
    // Colours.

    /// Greys a part of a screen, or restores all its colours. It still reacts to touches. Does nothing if `object` is null. `black` has no
    /// effect, because there is only one grey. If `rankText` is false, texts and their parents keep their colours.
    static void SetGrey(Ref<GameObject> object, bool grey, bool black = true, bool rankText = true);
    /// Gives all pictures and texts in an object the same colour, 0xRRGGBBAA.
    static void SetColor(Ref<GameObject> object, uint32_t color);
    static theme::Color UInt32ToColor(uint32_t value);
    /// Parses a text such as "0xff8800ff". An invalid text gives transparent black.
    static theme::Color Obj2Color(std::string_view text);
    static theme::Color Obj2Color(uint32_t value) { return UInt32ToColor(value); }
    /// Two lists of colours for heroes. No screen uses them.
    static const std::vector<theme::Color>& getPetColor();
    static const std::vector<theme::Color>& GotoPetColor();
    /// Returns the colour of a quality from 0 to 6 for a tag in a text, or the text in such a tag.
    static std::string ColorQuality(int32_t quality);
    static std::string ColorQuality(std::string_view text, int32_t quality);

    // Numbers and texts.

    /// Rounds a number to `dec` decimals; with -1 it keeps those it has. A text with commas between the digits is returned unchanged.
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
    /// Shortens numbers from 100,000 on, with one decimal and the units of the language, such as "3.9M".
    static std::string NumAddUint(double num);
    /// Shortens numbers from 10,000 on. It rounds down, so that it never shows more than there is: 19,999 gives "19.9K".
    static std::string NumAddUintComm(double num);
    /// Returns the mark of a reduced price, which is written as tenths of the former one: "-20%" for "8". In Chinese it is "8折". Limited
    /// packs have a text of their own for it.
    static std::string Discount(const std::string& tenths, int32_t text = 9060);
    /// Returns the width of a text, in which "?" and characters beyond ASCII count 2, and rare ones beyond U+FFFF 4.
    static int32_t GetLength(std::string_view text);
    /// Replaces each `change` in the text by the next replacement.
    static std::string StringReplace(const std::string& text, const std::vector<std::string>& replacements, char change = '#');
    static std::string StrToMD5(std::string_view text);
    /// Returns whether the text is a Chinese mobile phone number.
    static bool isMobile(std::string_view text);
    /// Returns the bonuses of the tower-defence games, all 0.
    static json::object initAddProperty();

    // Durations in seconds as text.

    /// The formats are "h:m:s", "h:m", "xx:xx" for minutes and seconds, "xx" for seconds, and "about" for the largest unit only.
    /// Others, such as "d/h/m/s", give the days, too; "xx:xx:xx" is the same as "h:m:s". A larger unit that isn't shown is added to the
    /// next one. With `onlyShowDay`, a text of a day or more contains only the days. `showBefor` adds "ago" to "about".
    static std::string dateFormat(std::string_view format, int64_t time, bool onlyShowDay = false, bool showBefor = false);
    /// Returns the two largest units, such as "2d 5h".
    static std::string dateFormatDay(int64_t time);
    /// Returns a text that says how long ago a player was online.
    static std::string LeaveTip(int32_t timeLogin);

    // Dates. Timestamps are seconds since 1970 UTC.

    /// Returns the date and time in the server's time zone.
    static DateTime GetTime(int64_t timeStamp);
    static DateTime GetTime(const std::string& timeStamp) { return GetTime(values::ParseInt(timeStamp)); }
    /// Converts such a date back to a timestamp.
    static int64_t ConvertDateTime2Long(const DateTime& time);
    /// Returns the last midnight in the server's time zone. `Singleton::dayZero` is when the server began its day.
    static int64_t GetServerUnixTimestamp();
    /// The current time in seconds and in milliseconds, and the beginning of the day, all by the device's clock.
    static int64_t getLocalTimeStamp();
    static int64_t GetUnixTimestamp();
    static int64_t GetCurDateZero();
    static DateTime StampToDateTime(const std::string& timeStamp) { return DateTime::FromStamp(values::ParseLong(timeStamp)); }
    static int64_t DateTimeToStamp(const DateTime& time) { return time.Stamp(); }
    static int32_t ConvertDateTimeInt(const DateTime& time) { return static_cast<int32_t>(time.Stamp()); }
    static int32_t DayInterval(int64_t t1, int64_t t2) { return static_cast<int32_t>((t1 - t2) / 86400); }
    /// Returns the name of a weekday; 0 and 7 are Sunday.
    static std::string WeekDayToString(int32_t day);
    static std::string WeekDayToString(const DateTime& time) { return WeekDayToString(time.DayOfWeek()); }

    // Objects on screens.

    /// Puts an object and all its children on a display layer.
    static void SetScenodeLayer(GameObject& object, int32_t layerIndex);
    /// Shows or hides what is behind a screen that fills the display. These objects listen to SceneBG.
    static void closeSceneBG(bool isShow = false);
    static Signal<bool>& SceneBG();
    /// Returns a position at which a box stays within the canvas. All coordinates are relative to the canvas's centre.
    static glm::vec2 SetCurrTipInfoPosition(glm::vec2 canvas, glm::vec2 box, glm::vec2 at);
    /// Changes a number over time, and passes it in each frame to the function `updataFunc` of the object's components. Calls `tweenEnd` at
    /// the end.
    static void TweenValueTo(Ref<GameObject> object, float from, float to, float time, float delayTime, const std::string& updataFunc,
        const std::string& tweenEnd);
    /// Moves an object. Calls `onStart` and `moveToEnd` in the components of the object, or in those of `listener`.
    static void TweenTo(Ref<GameObject> object, float delayTime, float time, glm::vec2 to, const std::string& moveToEnd,
        Ref<GameObject> listener = {}, const std::string& onStart = "");

    // Rewards. The code of these functions is in data/things/rewards.cpp.

    // Not called by the game, up to GetURL_Ico. Cells use CommonCellData, which also has other items for some currencies.

    /// Returns the things in a reward. Currencies become the items that represent them.
    static std::vector<AwardItem> GetAwardItems(std::string_view awards);
    /// Returns the id of the item that represents a currency, or 0.
    static int32_t getItemIdByuType(std::string_view type);
    /// Returns the table row of an item ("i"), a piece of equipment ("e") or a hero ("p", "pp"); empty for any other type.
    static Any getDataOnce(std::string_view type, int32_t id);
    /// Returns the name of the icon for a thing in a reward.
    static std::string GetURL_Ico(std::string_view type, int32_t id);
    /// Returns a text for a label that shows a currency's picture and the amount. `money` is a text such as "gold:500".
    static std::string MoneyItemToIcon(std::string_view money, int32_t size, std::string_view mid = "", bool isChangeNum = true);
    /// Returns the entries of a reward that are for the main role's career, as a list and as a text.
    static std::vector<std::string> GetAwardSubEquipList(std::string_view award);
    static std::string GetAwardSubEquipString(std::string_view award);

    // Files and keys.

    /// Writes a line to a file in the game's folder, at its end with `add`, or else replacing its content.
    static void CreateText(const std::string& path, const std::string& info, bool add);
    /// Returns the key under which the session key of this channel is stored.
    static std::string GetGamePrefsSessionKey();
};
