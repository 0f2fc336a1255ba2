#include "ui/common/heroes/heromodel.h"

#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/dress.h"
#include "data/records/pet.h"
#include "data/records/user.h"
#include "data/tables/dresses.h"
#include "data/tables/fights.h"
#include "features/dress/model/dressport.h"
#include "features/heroes/model/rolelooks.h"
#include "platform/motion/clip.h"

DESCRIBE(StandingFigure, Rest)
DESCRIBE(HeroModel)
DESCRIBE(HeroModelEnemy)

void StandingFigure::Stand(const std::string& look)
{
    done_ = {};
    body_ = stage::Showcase::Show(stage::FigureText::Read(look));
}

void StandingFigure::Play(const std::string& clip, std::function<void()> done)
{
    if (!body_)
        return;
    body_->Play(clip);
    done_ = std::move(done);
    CancelLater("Rest");
    Later(motion::clips.Find(clip).seconds, "Rest");
}

void StandingFigure::Rest()
{
    if (body_)
        body_->Play("idle");
    if (const auto done = std::exchange(done_, {}))
        done();
}

Signal<Ref<HeroModel>>& HeroModel::onClickModel()
{
    static Signal<Ref<HeroModel>> clicked;
    return clicked;
}

void HeroModel::UpdateUI()
{
    Look look { data->pid, data->curPhase() };
    if (data->IsRole()) {
        for (const auto& dress : data->UserDresses()) {
            if (const auto row = dress->BaseDress())
                look.suit = row->suitId;
        }
    }
    Show(look);
}

void HeroModel::UpdateUINull()
{
    shown_ = {};
    Leave();
}

void HeroModel::ShowHero(int32_t pid, int32_t phase)
{
    const bool isPlayed = DataPort::user && DataPort::user->data && DataPort::user->data->roleId == pid;
    Show({ pid, phase, isPlayed && DataPort::dress ? DataPort::dress->WornSuit() : 0 });
}

void HeroModel::SetDress(const Ptr<Base_dress>& costume)
{
    if (Stands())
        Show({ shown_.pid, shown_.phase, costume ? costume->suitId : 0 });
}

void HeroModel::Show(const Look& look)
{
    if (shown_ != look || !Stands()) {
        shown_ = look;
        Stand(RoleLooks::Of(look.pid, look.suit, look.phase));
    }
    onLoadModelComplete(*this);
}

void HeroModelEnemy::UpdateUI() { Stand(RoleLooks::OfEnemy(data->urlSwf)); }
