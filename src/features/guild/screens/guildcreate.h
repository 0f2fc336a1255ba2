#pragma once

#include "data/guild/rows.h"
#include "platform/ui/widgets.h"

class Guild_IconCell;
struct Base_name_filter;

/// The dialog for founding a guild, with its name, its emblem and the price. It is shown over the list of guilds.
class Guild_Create : public Box {
public:
    static Ref<Guild_Create> instance();
    /// Opens the dialog in front of all other screens.
    static void Show(Ref<GameObject> parent);

    bool IsTextHasSensitiveKeyWord(std::string_view name) const;

private:
    /// The parts of an emblem that can be chosen.
    enum Part : int32_t { Icon = 1, Edge, Color };
    struct Choice {
        std::vector<Ptr<Base_guildIcon>> rows;
        size_t index = 0;
    };

    void OnCreate() override;
    void OnStart() override;
    void OnClickAddBtn(int32_t part) { Step(part, 1); }
    void OnClickASubBtn(int32_t part) { Step(part, -1); }
    void Step(int32_t part, int32_t by);
    void TextShow(const Ref<Label>& caption, size_t index);
    void Preview();
    int32_t IdOf(int32_t part) const;
    void updataICON(int32_t id);
    void OnClickChangeIco();
    void OnClickClose();
    void OnClickCreate() { ToJava(); }
    void ToJava();
    void OnCreated(const json::object& reply);

    Ref<Input> txtName;
    Ref<Label> txt_money, txt_sign_select, txt_sign_edge, txt_sign_color;
    Ref<Image> imgMoney;
    Ref<Guild_IconCell> _Guild_IconCell;

    std::array<Choice, 3> choices_;
};
