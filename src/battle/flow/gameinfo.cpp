#include "gameinfo.h"

#include <stdexcept>

namespace {

std::function<void(Any)>& Beginner()
{
    static std::function<void(Any)> begin;
    return begin;
}

}

bool GameInfo::BegunBy(std::function<void(Any start)> begin)
{
    Beginner() = std::move(begin);
    return true;
}

void GameInfo::Begin(Any start)
{
    if (!Beginner())
        throw std::logic_error("nobody here runs battles");
    Beginner()(std::move(start));
}
