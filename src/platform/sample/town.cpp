#include "platform/sample/town.h"

#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/world.h"

#include <cmath>

DESCRIBE(MainPanel, txtLevel, txtName, txtPower, txtChat, barExp, coin, crystal, petal, missions, OnClickHead, OnClickMail, OnClickSettings,
    OnClickOpen)
DESCRIBE(NameTags)
DESCRIBE(Petals, count)

void MainPanel::OnStart()
{
    txtLevel->text = "Lv 64";
    txtName->text = "Marisol";
    txtPower->text = "1 284 730";
    barExp->value = .63f;
    coin->Show("3.86M");
    crystal->Show("12 450");
    petal->Show("880");
    for (const char* mission : { "<color=gold>[Main]</color> The Drowned Bell\n<color=dim>Speak with the ferryman</color>",
             "<color=jade>[Daily]</color> Lamps of the Harbour\n<color=dim>Lamps lit</color> <color=jade>7/10</color >",
             "<color=sky>[Guild]</color> Timber for the Hall\n<color=dim>Handed in</color> <color=red>12/40</color>" })
        templates.Make<Label>("MissionLine", *missions)->text = mission;
    txtChat->text = "<color=gold>[World]</color> <color=sky>林秋月</color>: 今晚八点打天空塔，来两个！\n"
                    "<color=jade>[Guild]</color> <color=sky>Tobin</color>: The hall needs 28 more logs.\n"
                    "<color=coral>[System]</color> Oda forged a <color=q5>Tidebreaker</color>!";
}

void MainPanel::OnClickOpen(const std::string& view) { world.Find<Ui>()->Open(view); }

void NameTags::OnStart()
{
    town_ = world.Find<stage::Set>();
    for (const auto& body : town_->object->FindAll<stage::Body>()) {
        const auto label = templates.Make<Label>("NameTag", *this);
        label->text = Escaped(body->object->name);
        tags_.push_back({ body, label });
    }
}

void NameTags::OnAfterFrame()
{
    struct Shown {
        Tag* tag;
        glm::vec3 at; // position on the screen; z is the distance from the camera
    };
    std::vector<Shown> shown;
    for (Tag& tag : tags_)
        shown.push_back({ &tag, town_->Seen().OnScreen(tag.body->Top() + glm::vec3(0, .14f, 0)) });
    std::ranges::stable_sort(shown, {}, [](const Shown& each) { return each.at.z; });
    std::vector<glm::vec2> taken;
    for (auto& [tag, at] : shown) {
        for (const glm::vec2 other : taken)
            if (std::abs(other.x - at.x) < 62 && std::abs(other.y - at.y) < 17) // the size of a name
                at.y = other.y - 17;
        taken.push_back(at);
        const std::string_view color = tag->body->object->tag == "Self" ? "gold" : tag->body->object->tag == "Guard" ? "jade" : "white";
        tag->label->color = tag->body->look.quality >= 4 && color == "white" ? fmt::format("q{0}*1.5 q{0}*1.25", tag->body->look.quality)
                                                                             : fmt::format("{0}*1.35 {0}", color);
        tag->label->font = at.z > 22 /* metres away */ ? "namefarthest" : at.z > 15 ? "namefar" : "name";
        const glm::vec2 size = tag->label->Wanted();
        tag->label->shift = { at.x - size.x / 2, at.y - size.y - 2 };
    }
}

void Petals::Light(stage::Sparks& sparks, stage::Cast&, float time)
{
    for (int32_t i = 0; i < count; ++i) {
        const float n = float(i), fall = std::fmod(n * .618f + time * .05f, 1.f), turn = n * 2.4f, out = 2 + std::fmod(n * 1.37f, 11.f);
        const glm::vec3 at(std::sin(turn) * out + std::sin(fall * 9 + n) * .5f, 5.2f * (1 - fall) + .05f, std::cos(turn) * out - 2);
        sparks.Streak(at, at + glm::vec3(.09f * std::cos(n), .05f, .05f), .045f, glm::vec3(1, .70f, .76f), .9f);
    }
}
