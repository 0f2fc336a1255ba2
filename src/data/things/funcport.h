#pragma once

#include "core/prefs.h"
#include "data/base/port.h"

class Image;

/// Names of pictures for an Image: `icon->src = DataPort::func->MoneyIcon("gold")`. They are empty while the asset pack with the pictures
/// isn't loaded.
class FuncPort : public Port {
public:
    std::string CareerIcon(int32_t career, int32_t quality) const;
    std::string CareerTexIcon(int32_t career, int32_t quality) const;
    /// Returns a picture of the second set, which is for the careers of heroes.
    std::string Career2Icon(int32_t career, int32_t quality) const { return CareerIcon(career + 5, quality); }
    std::string Career2TexIcon(int32_t career, int32_t quality) const { return CareerTexIcon(career + 5, quality); }
    std::string ItemIcon(const std::string& name) const;
    std::string MoneyIcon(const std::string& name) const;
    std::string IconHeadMaid(const std::string& name) const;
    std::string SkillIcon(const std::string& name) const;
    /// Returns the icon of a reward such as "i_1001:2" or "gold:100".
    std::string AwardIcon(const std::string& award) const;
    /// Shows the icon of a guild, after loading its asset pack if necessary.
    void IconGuild(Ref<Image> image, const std::string& name) const;

    /// Returns the key of a preference. With `uid`, the preference belongs to the current player.
    std::string GetPrefsKey(GamePrefs preference, bool uid = false) const;
    std::string CleanRichText(const std::string& content) const;
    /// Switches the smoothing of edges off.
    void SetAntiAliasingDefault() const;
};
