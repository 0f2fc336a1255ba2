#pragma once

#include "core/prefs.h"
#include "data/ports/port.h"

class Image;

/// Pictures by kind, as `image->src` takes them: `icon->src = DataPort::func->MoneyIcon("gold")`. Empty while the
/// pack that holds them is not loaded.
class FuncPort : public Port {
public:
    std::string CareerIcon(int32_t career, int32_t quality) const;
    std::string CareerTexIcon(int32_t career, int32_t quality) const;
    /// The other set, for careers of heroes.
    std::string Career2Icon(int32_t career, int32_t quality) const { return CareerIcon(career + 5, quality); }
    std::string Career2TexIcon(int32_t career, int32_t quality) const { return CareerTexIcon(career + 5, quality); }
    std::string ItemIcon(const std::string& name) const;
    std::string MoneyIcon(const std::string& name) const;
    std::string IconHeadMaid(const std::string& name) const;
    std::string SkillIcon(const std::string& name) const;
    /// Returns the icon of an award such as "i_1001:2" or "gold:100".
    std::string AwardIcon(const std::string& award) const;
    /// Loads the pack first if need be.
    void IconGuild(Ref<Image> image, const std::string& name) const;

    /// The key of a preference; with `uid` the player's own.
    std::string GetPrefsKey(GamePrefs preference, bool uid = false) const;
    std::string CleanRichText(const std::string& content) const;
    /// Edges are drawn as they are.
    void SetAntiAliasingDefault() const;
};
