#include "boot/role/rolenames.h"

#include "data/base/dbhandle.h"
#include "data/texts/language.h"
#include "data/texts/rows.h"
#include "game/func.h"
#include "platform/random.h"
#include "platform/regex/regex.h"
#include "platform/text/lines.h"
#include "platform/values/lists.h"
#include "platform/values/utf8.h"
#include "ui/common/notices/tipport.h"

#include <fmt/format.h>
#include <unicode/uchar.h>
#include <unicode/uniset.h>
#include <unicode/unistr.h>
#include <unicode/uspoof.h>

RoleNames::RoleNames()
    : names(DBH().SelectDB<Base_name>("base_name"))
    , filters(DBH().SelectDB<Base_name_filter>("base_name_filter"))
{
}

namespace {

/// The wide letters, digits and signs of Chinese keyboards. They have the same order as the ordinary ones, which begin with '!'.
constexpr UChar32 firstWide = 0xFF01, lastWide = 0xFF5E;
UChar32 Narrow(UChar32 letter) { return letter >= firstWide && letter <= lastWide ? letter - firstWide + '!' : letter; }

/// Returns the characters that names may have. Latin and Chinese letters and marks have to be in common use, as many of the others look
/// like these: \u0185 like b, and the radical \u2EE6 like a bird.
icu::UnicodeSet Distinct(UErrorCode& error)
{
    icu::UnicodeSet allowed(icu::UnicodeString(uR"([^[\p{L}\p{M}\p{So}]&[\p{Latin}\p{Han}\p{Inherited}]])"), error);
    allowed.add(firstWide, lastWide); // LooksOf takes them for ordinary ones
    if (U_SUCCESS(error))
        allowed.addAll(*uspoof_getRecommendedUnicodeSet(&error)).addAll(*uspoof_getInclusionUnicodeSet(&error));
    allowed.remove(0x0334, 0x0338); // strokes across a letter, which are hardly seen
    allowed.remove(0x1D00, 0x1DBF); // small capitals and other phonetic letters
    allowed.remove(0x1D400, 0x1D7FF); // mathematical letters and digits
    allowed.remove(0x2800); // the Braille sign without dots
    allowed.remove(0x1F3FB, 0x1F3FF); // skin colours
    return allowed;
}

/// Returns the Unicode library's rules for names that imitate others.
const USpoofChecker* Imitations()
{
    static const USpoofChecker* const checker = [] {
        UErrorCode error = U_ZERO_ERROR;
        USpoofChecker* made = uspoof_open(&error);
        uspoof_setRestrictionLevel(made, USPOOF_HIGHLY_RESTRICTIVE);
        const icu::UnicodeSet distinct = Distinct(error);
        uspoof_setAllowedUnicodeSet(made, &distinct, &error);
        if (U_FAILURE(error))
            throw std::runtime_error(fmt::format("can't compare names: {}", u_errorName(error)));
        return made;
    }();
    return checker;
}

/// Returns whether a text has characters that names may not have, or mixes scripts that don't belong together, such as Latin and Cyrillic
/// letters. Latin letters may stand beside Chinese, Japanese and Korean ones.
bool Imitates(std::string_view text)
{
    UErrorCode error = U_ZERO_ERROR;
    return uspoof_checkUTF8(Imitations(), text.data(), int32_t(text.size()), nullptr, &error) != 0 || U_FAILURE(error);
}

/// Returns whether a text has unusual blanks, or several in a row. The wide blank of Chinese keyboards is allowed beside a Chinese letter,
/// but not at the beginning or the end.
bool HasOddBlanks(std::string_view text)
{
    static const regex::Pattern odd(R"((?![ \x{3000}])\p{Zs}|(?<!\p{Han})\x{3000}(?!\p{Han})|^ *\x{3000}|\x{3000} *$|\S\p{Zs}{2,}\S)");
    return odd.In(text);
}

/// Returns whether a text has the Roman numerals of Chinese keyboards, which look like Latin letters. Chinese names may have them.
bool HasOddNumerals(std::string_view text)
{
    static const regex::Pattern odd(R"(^(?!.*\p{Han}).*[\x{2160}-\x{217F}])");
    return odd.In(text);
}

/// Returns a text for comparing words regardless of capitals and accents, in which characters that look alike are the same.
std::string WithoutCapitals(std::string_view text)
{
    static const regex::Pattern accents(R"(\p{M})");
    const std::string bare = accents.Replace(RoleNames::LooksOf(text), "");
    std::string plain = RoleNames::LooksOf(values::Lower(bare));
    std::ranges::replace(plain, 'i', 'l'); // LooksOf converts a capital I to l, so a small i must become the same
    return plain;
}

/// Returns the words of a text in the same form. Chinese letters with blanks between them are one word.
std::vector<std::string> WordsOf(std::string_view text)
{
    static const regex::Pattern between(R"((?<=\p{Han})\s+(?=\p{Han}))");
    std::vector<std::string> words = values::Split(between.Replace(text, ""), ' ');
    std::ranges::transform(words, words.begin(), WithoutCapitals);
    return words;
}

/// Returns whether a text contains a forbidden word. Additional blanks in that word don't hide it, but then it must begin and end where the
/// text's words do: "a d m i n" contains "admin", and "Brad Minor" doesn't.
bool Contains(const std::vector<std::string>& text, const std::vector<std::string>& forbidden)
{
    if (values::Join(text, " ").find(values::Join(forbidden, " ")) != std::string::npos)
        return true;
    const std::string whole = values::Join(forbidden, "");
    for (size_t first = 0; first < text.size(); ++first) {
        std::string joined;
        for (size_t next = first; next < text.size() && joined.size() < whole.size(); ++next)
            joined += text[next];
        if (joined == whole)
            return true;
    }
    return false;
}

}

bool RoleNames::Fits(std::string_view name)
{
    const int32_t length = Func::GetLength(text::Trim(name));
    return length >= shortest && length <= longest;
}

bool RoleNames::FitsAtFirst(std::string_view name)
{
    const size_t length = values::Utf16Length(text::Trim(name));
    return length >= 2 && length <= 24;
}

bool RoleNames::checkFilters(const std::string& name, int32_t badLength, int32_t forbidden) const
{
    const bool fits = Fits(name), isForbidden = IsTextHasSensitiveKeyWord(name);
    if (!fits)
        TipPort::ViewSys(M::Language::DebugGet(badLength));
    if (isForbidden)
        TipPort::ViewSys(M::Language::DebugGet(forbidden));
    return fits && !isForbidden;
}

std::string RoleNames::GetRankName(bool isBoy, Random& random) const
{
    std::string name;
    for (int tries = 0; tries < 100 && (!Fits(name) || IsTextHasSensitiveKeyWord(name)); ++tries)
        name = Draw(names, &Base_name::name1, random) + Draw(names, isBoy ? &Base_name::name2 : &Base_name::name3, random);
    return name;
}

// Letters between the characters of a Chinese word don't hide it, if the text has no other Chinese characters. Empty words in the table are
// skipped, because every text contains them.
bool RoleNames::IsTextHasSensitiveKeyWord(std::string_view text) const
{
    if (!values::IsVisible(text) || HasOddBlanks(text) || HasOddNumerals(text) || Imitates(text))
        return true;
    static const regex::Pattern others(R"([^\x{4E00}-\x{9FA5}])");
    return std::ranges::any_of(filters, [words = WordsOf(text), chinese = others.Replace(text, "")](const auto& row) {
        return !row->fname.empty() && (row->fname == chinese || Contains(words, WordsOf(row->fname)));
    });
}

// Blanks and marks below letters, such as a dot, are left out, as these are hardly seen.
std::string RoleNames::LooksOf(std::string_view name)
{
    UErrorCode error = U_ZERO_ERROR;
    icu::UnicodeString text, looks;
    for (std::string_view rest = name; !rest.empty();)
        if (const auto letter = values::NextCharacter(rest); letter && !u_isUWhiteSpace(UChar32(*letter)))
            text.append(Narrow(UChar32(*letter)));
    uspoof_getSkeletonUnicodeString(Imitations(), 0, text, looks, &error);
    if (U_FAILURE(error))
        throw std::runtime_error(fmt::format("can't compare names: {}", u_errorName(error)));
    constexpr uint8_t below = 220; // a combining class of the Unicode standard
    for (int32_t i = looks.length() - 1; i >= 0; --i)
        if (u_getCombiningClass(looks[i]) == below)
            looks.remove(i, 1);
    std::string utf8;
    return looks.findAndReplace(u"VV", u"W").findAndReplace(u"vv", u"w").toUTF8String(utf8);
}

std::string RoleNames::Draw(const std::vector<Ptr<Base_name>>& rows, std::string Base_name::* column, Random& random)
{
    std::vector<std::string> filled;
    for (const auto& row : rows)
        if (const std::string& name = (*row).*column; !name.empty() && name != "none")
            filled.push_back(name);
    return filled.empty() ? "" : filled[random.Below(filled.size())];
}

bool RoleNames::IsAllowed(const std::string& name)
{
    if (!FitsAtFirst(name))
        return TipPort::ViewSys(M::Language::DebugGet(19080)), false; // "A name needs at least 2 characters."
    if (RoleNames().IsTextHasSensitiveKeyWord(name))
        return TipPort::ViewSys(M::Language::DebugGet(19081)), false; // "This name isn't allowed."
    return true;
}
