#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

class HeroPetCard;
struct HeroPetCardSort;

/// Heroes as cards, in groups with titles: `<HeroCardList id="cards" columns="6" gap="12"/>`.
class HeroCardList : public List {
public:
    HeroCardList()
    {
        uneven = true;
        cell = "HeroCardRow";
    }

    struct Group {
        std::string title; // if empty, only the cards are shown
        std::vector<Ptr<HeroPetCardSort>> cards;
    };
    /// Sets the groups to show. Those without cards are left out.
    void Groups(const std::vector<Group>& groups);

    std::function<void(Ref<HeroPetCard>)> onClickCard;
    int32_t columns = 6;
    bool movable = true; // whether the player can scroll the list
    std::string card = "HeroPetCard"; // the template of the cards

private:
    void OnCreate() override;
    void Filled(Cell& cell) override;
    bool TakesDrag(glm::vec2 way) const override { return movable && List::TakesDrag(way); }
};

/// One line of such a list: a title, or some cards.
struct HeroCardLine {
    std::string card; // the template of the cards
    int32_t columns = 0;
    std::string title;
    std::vector<Ptr<HeroPetCardSort>> cards;
};

class HeroCardTitle : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Label> txtTitle;
};

class HeroCardRow : public Cell {
public:
    void Show(const Any& given) override;

    std::vector<Ref<HeroPetCard>> cards;
};
