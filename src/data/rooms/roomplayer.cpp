#include "data/rooms/roomplayer.h"

#include "core/constutility.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "platform/values/utf8.h"

using Const = ConstUtility;

room::Keys RoomPlayer::Join(std::initializer_list<room::Keys> keys)
{
    room::Keys all;
    for (const room::Keys& some : keys)
        for (const auto& [key, value] : some)
            all[key] = value;
    return all;
}

room::Keys RoomPlayer::Person(int32_t uid, const std::string& name)
{
    return { { Const::NETPLAYERUID, uid }, { Const::NETPLAYERNAME, name } };
}

room::Keys RoomPlayer::Hero(const User_pet& hero)
{
    const auto row = hero.BasePet();
    return { { Const::NETPLAYERPLAYERS, std::vector { row->urlSwf } }, { Const::NETPLAYERPID, hero.pid },
        { Const::NETPLAYERGROW, hero.grow }, { Const::NETPLAYERUPGRADE, hero.upgrade },
        { Const::NETPLAYERDRESS, std::vector { hero.currentDressStr() } }, { Const::NETPLAYERHEROID, std::vector { row->id } },
        { Const::NETPLAYERHERONAME, std::vector { row->name } } };
}

room::Keys RoomPlayer::Heroes(const PetPort::Heroes& heroes)
{
    const auto listOf = [&](auto get) {
        std::vector<std::decay_t<decltype(get(*heroes.front()))>> list;
        for (const Ptr<User_pet>& hero : heroes)
            list.push_back(get(*hero));
        return list;
    };
    return { { Const::NETPLAYERPLAYERS, listOf([](const User_pet& hero) { return hero.BasePet()->urlSwf; }) },
        { Const::NETPLAYERPID, listOf([](const User_pet& hero) { return hero.pid; }) },
        { Const::NETPLAYERGROW, listOf([](const User_pet& hero) { return hero.grow; }) },
        { Const::NETPLAYERUPGRADE, listOf([](const User_pet& hero) { return hero.upgrade; }) },
        { Const::NETPLAYERDRESS, listOf([](const User_pet& hero) { return hero.currentDressStr(); }) },
        { Const::NETPLAYERHEROID, listOf([](const User_pet& hero) { return hero.BasePet()->id; }) },
        { Const::NETPLAYERHERONAME, listOf([](const User_pet& hero) { return hero.BasePet()->name; }) } };
}

room::Keys RoomPlayer::Card(const User_pet& hero)
{
    return { { Const::NETPLAYERICON, hero.BasePet()->urlSwf }, { Const::NETPLAYERLV, std::to_string(hero.lv) },
        { Const::NETPLAYERPOWER, std::to_string(hero.FightPower()) } };
}

room::Keys RoomPlayer::Flags(bool isReady)
{
    constexpr int32_t ping = 20; // milliseconds; a first value until the real one is measured
    return { { Const::NETPLAYERISINITREADY, isReady }, { Const::NETPLAYERALLREADYLOAD, isReady },
        { Const::NETPLAYERGETNETALLINFO, isReady }, { Const::NETPLAYERPING, ping }, { Const::NETPLAYERISINCOUNTDOWN, isReady },
        { Const::NETPLAYERISEXITCOUNTDOWN, isReady }, { Const::NETPLAYER_ATTACKROTATETOTARGET, false } };
}

void RoomPlayer::SetOwn(Rooms& rooms, const std::string& name, const room::Keys& keys)
{
    rooms.Me()->name = name;
    rooms.SetPlayer(keys);
}

Ptr<room::Player> RoomPlayer::Robot(int32_t number, int32_t uid, const std::string& name, const room::Keys& keys)
{
    const auto player = New<room::Player>();
    player->number = number;
    player->user = std::to_string(uid);
    player->name = name;
    player->keys = Join({ { { Const::NETPLAYERISCOMPUTER, true } }, Flags(/*isReady=*/true), Person(uid, name), keys });
    return player;
}

std::string RoomPlayer::Shown(const room::Player& member)
{
    const room::Value* name = member.keys.Find(Const::NETPLAYERNAME);
    const std::string known = name ? name->As(std::string()) : "";
    return member.isAway ? M::Language::DebugGet("rooms/away", { known }) : known;
}

std::string RoomPlayer::Part(const std::string& written, size_t most)
{
    return values::WholeCharacters(WithoutCommas(written).substr(0, most));
}

std::string RoomPlayer::WithoutCommas(const std::string& text) { return values::Widened(text, ",|"); }
