#pragma once

#include <cstdint>

enum class LanguageType : int32_t { zh_hans = 0, zh_hant = 1 };

/// The script in which the program writes before its texts are loaded. The name of the start scene depends on it as well.
class LanguageConfig {
public:
    static constexpr LanguageType ID() { return LanguageType::zh_hans; }
};
