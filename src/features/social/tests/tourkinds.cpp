#include "data/social/playertips.h"
#include "testing/tourwords.h"

/// An argument for tours: `open TipRole uid 200002`.
static const tour::Kind players("uid", [](const std::string& uid) -> Any { return uid; });
/// An argument for tours: `open TipUserInfoCity passer 200002`.
static const tour::Kind passers("passer", [](const std::string& uid) -> Any {
    return New<TipUserInfoCityVo>(TipUserInfoCityVo { .uid = uid, .name = "Somebody", .vip = "3", .lv = "12" });
});
/// An argument for tours: `open TipUserInfo islander 200002`.
static const tour::Kind islanders(
    "islander", [](const std::string& uid) -> Any { return New<TipUserInfoVo>(TipUserInfoVo { .uid = uid }); });
