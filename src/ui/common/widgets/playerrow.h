#pragma once

#include "platform/ui/widgets.h"

/// What a row of a list shows of another player.
struct PlayerOfRow {
    std::string name;
    int32_t lv = 0;
    int64_t power = 0;
    int32_t roleId = 0, dressId = 0; // the main role and its costume, for the portrait
    int32_t vip = 0;
    bool isOnline = true;
    std::string note; // shown instead of the power, such as when the player was last online
    int32_t titleId = 0;
    bool isWhole = false; // whether the power is written with all its digits
    std::string powerName; // the label of the power, if it isn't that of the whole line-up
    std::string picture; // shown instead of the portrait and the level for somebody who isn't a player
};

/// The portrait, level, name and power of a player. Rows of lists contain it beside their own elements:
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

/// A rank: a medal for the first three, a number for the others, and a text for players without a rank.
class RankMark : public Box {
public:
    /// Shows this rank. Below 1, it stands for a player without a rank.
    void Show(int32_t rank);

private:
    Ref<Image> medal;
    Ref<Label> txtRank;
};

/// Adds rows for free places, as rankings show a fixed number of places. `make` gets the rank of the place, from 1.
template <class T, class Make>
void FillPlaces(std::vector<T>& rows, size_t places, Make&& make)
{
    while (rows.size() < places)
        rows.push_back(make(int32_t(rows.size()) + 1));
}
