#pragma once

#include "platform/ui/widgets.h"

/// Another player, as rows of lists show one.
struct PlayerOfRow {
    std::string name;
    int32_t lv = 0;
    int64_t power = 0;
    int32_t roleId = 0, dressId = 0; // the main role and the costume on its head
    int32_t vip = 0;
    bool isOnline = true;
    std::string note; // instead of the power, such as when the player was last there
    int32_t titleId = 0;
    bool isWhole = false; // the power shows all its digits
};

/// Face, level, name and power. A list adds to it what it is about:
///
///     <Cell name="FriendCell" class="FriendCell" h="92">
///       <Row look="card" gap="12"><PlayerRow id="player" w="*"/><Button id="btnGive" text="..."/></Row>
///     </Cell>
class PlayerRow : public Row {
public:
    void Show(const PlayerOfRow& player);

private:
    Ref<Image> face;
    Ref<Widget> head;
    Ref<Label> txtLv, txtName, txtTitle, txtVip, txtNote;
};

/// A place in a ranking: a medal for the first three, a number for the others, a word for those without a place.
class RankMark : public Box {
public:
    void Show(int32_t rank);

private:
    Ref<Image> medal;
    Ref<Label> txtRank;
};

/// Rankings show a fixed number of places: adds a row for each that nobody has. `make` gets the place, from 1.
template <class T, class Make>
void FillPlaces(std::vector<T>& rows, size_t places, Make&& make)
{
    while (rows.size() < places)
        rows.push_back(make(int32_t(rows.size()) + 1));
}
