#pragma once

#include <string>
#include <string_view>

namespace server {
class Player;
}

namespace server::missions {

/// Returns one group of an award text such as "gold:100,e_1:1-2|spar:10", without the awards for other careers.
std::string ForCareer(Player& player, std::string_view awards, size_t group = 0);
/// Gives one group of an award text to the player, without the awards for other careers. Returns what the player got.
std::string Pay(Player& player, std::string_view awards, size_t group = 0);

/// Returns whether a deed (something that a player has done, see server::Deed) is in a list such as "Gem.Mosaic|Gem.Composite".
bool IsOneOf(std::string_view deeds, std::string_view deed);
/// Returns whether a deed is a client's request, such as "Gem.Mosaic".
bool IsRequest(std::string_view deed);
/// Returns whether the player can do at least one of these deeds. Requests that the server doesn't support yet don't count.
bool IsPossible(std::string_view deeds);

/// Adds a text to a list that is separated by commas.
void Append(std::string& list, std::string_view more);

}
