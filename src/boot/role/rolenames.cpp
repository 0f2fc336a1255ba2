#include "boot/role/rolenames.h"

#include "core/game/func.h"
#include "data/tables/dbhandle.h"
#include "data/tables/language.h"
#include "data/tables/texts.h"
#include "platform/random.h"
#include "platform/regex/regex.h"
#include "platform/values/lists.h"
#include "platform/values/utf8.h"
#include "ui/common/notices/tipport.h"

#include <boost/algorithm/string.hpp>
#include <unicode/unistr.h>
#include <unicode/uspoof.h>

RoleNames::RoleNames()
    : names(DBH().SelectDB<Base_name>("base_name"))
    , filters(DBH().SelectDB<Base_name_filter>("base_name_filter"))
{
}

namespace {

/// Returns whether a name has 4 to 12 letters. A Chinese character counts as two.
bool Fits(const std::string& name)
{
    const int32_t length = Func::GetLength(name);
    return length >= 4 && length <= 12;
}

/// Returns a text for comparing words regardless of capitals, in which characters that look alike are the same.
std::string WithoutCapitals(std::string_view text)
{
    std::string plain = RoleNames::LooksOf(boost::algorithm::to_lower_copy(RoleNames::LooksOf(text), std::locale::classic()));
    std::ranges::replace(plain, 'i', 'l'); // LooksOf converts a capital I to l, so a small i must become the same
    return plain;
}

}

/// Returns whether a name is allowed. If not, messages tell the player whether its length is wrong, or it contains a forbidden word, or
/// both.
bool RoleNames::checkFilters(const std::string& name, int32_t badLength, int32_t forbidden) const
{
    const bool fits = Fits(name), isForbidden = IsTextHasSensitiveKeyWord(name);
    if (!fits)
        TipPort::ViewSys(M::Language::DebugGet(badLength));
    if (isForbidden)
        TipPort::ViewSys(M::Language::DebugGet(forbidden));
    return fits && !isForbidden;
}

/// Returns a random name that is allowed. After 100 attempts it returns any name, in case the tables forbid all of them.
std::string RoleNames::GetRankName(bool isBoy, Random& random) const
{
    std::string name;
    for (int tries = 0; tries < 100 && (!Fits(name) || IsTextHasSensitiveKeyWord(name)); ++tries)
        name = Draw(names, &Base_name::name1, random) + Draw(names, isBoy ? &Base_name::name2 : &Base_name::name3, random);
    return name;
}

/// Returns whether a text contains a forbidden word, with or without capitals, or could be confused with another name. The latter is so if
/// it contains invisible characters, several blanks in a row or unusual ones at its ends, or letters of rare scripts that look like Latin
/// ones. Roman numerals are allowed after a Chinese name. Empty words in the table are skipped, because every text contains them.
bool RoleNames::IsTextHasSensitiveKeyWord(std::string_view text) const
{
    static const regex::Pattern unseen(R"([\x{2800}\x{1F3FB}-\x{1F3FF}]|^ *(?! )\p{Zs}|(?! )\p{Zs} *$|\S\p{Zs}{2,}\S)");
    static const regex::Pattern copied(R"([\x{1D00}-\x{1DBF}\x{1D400}-\x{1D7FF}]|^(?!.*\p{Han}).*[\x{2160}-\x{217F}])"
                                       R"(|^(?=.*\p{Latin}).*[\p{Armenian}\p{Canadian_Aboriginal}\p{Lisu}\p{Old_Italic}\p{Tifinagh}])");
    return unseen.In(text) || copied.In(text) || std::ranges::any_of(filters, [plain = WithoutCapitals(text)](const auto& row) {
        return !row->fname.empty() && plain.find(WithoutCapitals(row->fname)) != plain.npos;
    });
}

/// Converts a name to a text that is the same for all names that look alike. The wide blank is replaced first, because the Unicode library
/// doesn't treat it like other blanks.
std::string RoleNames::LooksOf(std::string_view name)
{
    UErrorCode error = U_ZERO_ERROR;
    static const USpoofChecker* const checker = uspoof_open(&error);
    icu::UnicodeString text = icu::UnicodeString::fromUTF8(name), looks;
    text.findAndReplace(u"\u3000", u" ");
    uspoof_getSkeletonUnicodeString(checker, 0, text, looks, &error);
    if (U_FAILURE(error))
        throw std::runtime_error(fmt::format("can't compare names: {}", u_errorName(error)));
    std::string utf8;
    return looks.toUTF8String(utf8);
}

/// Returns a random entry of a column. Empty entries and "none" are skipped.
std::string RoleNames::Draw(const std::vector<Ptr<Base_name>>& rows, std::string Base_name::* column, Random& random)
{
    std::vector<std::string> filled;
    for (const auto& row : rows)
        if (const std::string& name = (*row).*column; !name.empty() && name != "none")
            filled.push_back(name);
    return filled.empty() ? "" : filled[random.Below(filled.size())];
}

/// Returns whether the name is allowed. If not, a message tells the player why.
bool RoleNames::IsAllowed(const std::string& name)
{
    static const regex::Pattern letter("\\S"); // a name must not consist only of blanks
    if (values::Utf16Length(name) < 2 || !letter.In(name))
        return TipPort::ViewSys(M::Language::DebugGet(19080)), false; // "A name needs at least 2 characters."
    // Here only the Chinese part of the name is compared with the forbidden words. IsTextHasSensitiveKeyWord checks the whole name.
    static const regex::Pattern others("[^\\x{4E00}-\\x{9FA5}]");
    const std::string word = others.Replace(name, "");
    const bool isForbidden
        = !word.empty() && DBH().SelectFirstDB<Base_name_filter>("base_name_filter", "fname LIKE ?", {}, { json::value_from(word) });
    if (isForbidden || RoleNames().IsTextHasSensitiveKeyWord(name))
        return TipPort::ViewSys(M::Language::DebugGet(19081)), false; // "This name is not allowed."
    return true;
}
