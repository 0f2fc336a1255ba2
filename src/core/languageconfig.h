#pragma once

#include <cstdint>

enum class LanguageType : int32_t { zh_hans = 0, zh_hant = 1 };

/// In which script a build speaks before its texts are there. It also names the start scene.
class LanguageConfig {
public:
    static constexpr LanguageType ID() { return LanguageType::zh_hans; }
};
