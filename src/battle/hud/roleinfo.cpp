#include "battle/hud/roleinfo.h"

#include "battle/fighter/character.h"
#include "data/fights/fightrolevo.h"
#include "platform/media.h"
#include "platform/ui/theme.h"
#include "platform/world.h"
#include "ui/framework/effects/circleimage.h"

DESCRIBE(M::Battle::RoleInfo, iconImage, campImage, cdImage, diedImage, face, HP, MP, hpText, nameText)

namespace M::Battle {

namespace {

float Share(float value, float full) { return full > 0 ? std::clamp(value / full, 0.f, 1.f) : 0; }

}

std::string Portrait(const Character& fighter)
{
    const Ptr<FightRoleVo> data = fighter.fightRoleVo();
    return "icon/head/" + (data && !data->urlPic.empty() ? data->urlPic : fighter.characterInfo->portraitTexture);
}

std::string NamePicture(const Character& fighter)
{
    const Ptr<FightRoleVo> data = fighter.fightRoleVo();
    const std::string picture = fmt::format("textures/names/{}name", data ? data->name : fighter.characterInfo->name);
    return theme::Current().FindShape(picture) || !media::Find(picture).empty() ? picture : "";
}

/// Finds the optional parts by their names. The digit at the end of the panel's own name is its index.
void RoleInfo::OnCreate()
{
    const auto part = [this](std::string_view name) -> Ref<Widget> {
        for (const Ref<Widget>& each : object->FindAll<Widget>(Look::Everywhere)) {
            if (each->object->name == name)
                return each;
        }
        return nullptr;
    };
    rageReady_ = part("rageReady");
    rageFire_ = part("rageFire");
    cdOver_ = part("cd_over");
    const char last = object->name.empty() ? ' ' : object->name.back();
    selfIndex = last >= '0' && last <= '9' ? last - '0' : -1;
}

void RoleInfo::Show(bool isShown) { object->Active(isShown); }

void RoleInfo::ShowValues(const Character& fighter)
{
    HP->value = fighter.ShownLife(); // 0 if the fighter is dead
    MP->value = Share(fighter.CurrentGaugePoints(), fighter.GaugePoints());
    hpText->text = fmt::format("{}/{}", int64_t(fighter.CurrentLifePoints()), int64_t(fighter.LifePoints()));
}

void RoleInfo::ShowEmpty(const std::string& picture)
{
    iconImage->src = picture;
    campImage->Shown(false);
    HP->Shown(false);
}

void RoleInfo::ShowFighter(const Character& fighter)
{
    const Ptr<FightRoleVo> data = fighter.fightRoleVo();
    iconImage->src = Portrait(fighter);
    const int32_t camp = std::clamp(data && data->nation > 0 ? data->nation - 1 : int32_t(fighter.characterInfo->camp), 0, 4);
    campImage->src = fmt::format("battle/camp{}", camp);
    campImage->Shown(true);
    // The colours of the emblems. The last one is a blue, because its emblem is grey, and so are the faces of the dead.
    constexpr const char* behindFace[] { "jade*0.55", "sky*0.55", "coral*0.55", "plum*0.55", "#3b5078" };
    face->tint = theme::Color::Read(behindFace[camp]);
    face->frame = "campring"; // not in the template, which friends get, too: the theme of versions before 2027-01-02 has no such frame
    HP->Shown(true);
    nameText->text = Escaped(data ? data->nameInfo : fighter.characterInfo->characterName);
}

void RoleInfo::ShowCover(float share)
{
    const bool wasShown = cdImage->object->Active();
    cdImage->Shown(share > 0);
    cdImage->fillPercent = share;
    if (!wasShown || share > 0 || !cdOver_)
        return;
    cdOver_->Shown(true);
    cdOver_->alpha = 1;
    world.tweens.To(*cdOver_, &Widget::alpha, 0, 0.5);
}

void RoleInfo::ShowDead(bool isDead, bool isMarked)
{
    diedImage->Shown(isDead && isMarked);
    face->grey = isDead;
}

void RoleInfo::SetRageEffects(bool isShown)
{
    for (const Ref<Widget>& effect : { rageReady_, rageFire_ }) {
        if (effect)
            effect->Shown(isShown);
    }
}

}
