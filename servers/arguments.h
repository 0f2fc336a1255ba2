#pragma once

#include "platform/data.h"

namespace server {

class Player;

/// The arguments of a request, described by a text such as "id user_equip, num 1-99, isAll? flag", which stands beside the function that
/// answers the request. That function gets exactly these arguments, whatever else a client sends. Each has a name, which ends in "?" if the
/// argument may be missing, and one of these types:
///
///     0-99                a whole number from 0 to 99; `number` stands for all that an int32_t holds from 0 on
///     flag                true or false
///     share               a number from 0 to 1
///     text, text 500      at most 100 letters, or 500
///     ids                 numbers in a text, "12,15"; none of them twice, except 0
///     numbers             the same, but any number may be repeated
///     list                an array of short texts
///     player              the uid of somebody who has chosen a role
///     user_pet.pid        a value of this column in the player's own rows; `user_equip` alone means the column "id"
///     { skillid number }  an object with arguments of its own
///
/// Clients may write numbers as texts and the other way round. The function always gets whole numbers as int64_t, and ids as texts.
class Arguments {
public:
    struct Argument;

    /// Throws if the description can't be read.
    explicit Arguments(std::string_view description);

    /// Returns the arguments for the function that answers the request. Refuses the request if one is missing, invalid or refers to another
    /// player's data.
    json::object Read(Player& player, const json::object& params) const;
    const std::vector<Argument>& All() const { return all_; }

private:
    std::vector<Argument> all_;
};

struct Arguments::Argument {
    enum Type : uint8_t { Number, Flag, Share, Text, Ids, Numbers, List, Somebody, Own, Object };

    std::string name;
    bool mayLack = false;
    Type type = Number;
    int64_t least = 0, most = INT32_MAX; // the range of a number; for texts, `most` is the greatest length
    std::string rows, column; // for `Own`: the player's table and its column
    std::vector<Argument> members; // for `Object`: the arguments that it contains
};

}
