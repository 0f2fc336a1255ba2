#include "features/pvp/server/leftmatch.h"

void leftmatch::Report(server::Player& player, const server::Words& arena, bool isWon, int64_t points, std::string_view prizes)
{
    constexpr server::Words won { "You left your last match before the result was known. You won. Points: {}",
        "你在上一场比赛的结果公布前离开，该场获胜。积分：{}" };
    constexpr server::Words lost { "You left your last match before it ended, so it counts as lost. Points: {}",
        "你在上一场比赛结束前离开，该场计为失败。积分：{}" };
    player.Mail(arena, isWon ? won : lost, prizes, points == 0 ? "0" : fmt::format("{:+}", points));
}
