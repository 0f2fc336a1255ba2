#include "platform/sample/login.h"

#include <fmt/format.h>

DESCRIBE(ServerCell, light, txtName, txtNew)
DESCRIBE(LoginPanel, list, txtServer, txtCount, light, entered, OnPick, OnClickEnter)

namespace {

theme::Color LightOf(int32_t load) { return theme::Color::Read(load > 90 ? "red" : load > 60 ? "q4" : "jade"); }

}

void ServerCell::Show(const Any& data)
{
    const auto server = data.Record<ServerRow>();
    txtName->text = server->name;
    txtNew->Shown(server->isNew);
    light->tint = LightOf(server->load);
}

void LoginPanel::OnStart()
{
    const char* names[]
        = { "Amber Quay", "Foxglove", "Grey Heron", "Saltmarsh", "Seven Lamps", "Old Orchard", "Windmill Hill", "Copper Bay" };
    std::vector<Ptr<ServerRow>> rows;
    for (int32_t i = 0; i < 240; ++i)
        rows.push_back(New<ServerRow>(fmt::format("S{}  {}", 240 - i, names[i % 8]), (i * 41 + 20) % 100, i < 2));
    list->Rows(rows);
    txtCount->text = fmt::format("{} servers", rows.size());
    OnPick(4);
    light->tint = LightOf(0);
}

void LoginPanel::OnPick(int32_t row)
{
    const auto server = list->Rows().at(size_t(row)).Record<ServerRow>();
    txtServer->text = server->name;
    light->tint = LightOf(server->load);
}
