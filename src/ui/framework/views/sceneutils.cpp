#include "ui/framework/views/sceneutils.h"

#include "core/scenes.h"
#include "core/theworld.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"

DESCRIBE(Destroy, lifetime, Remove)
DESCRIBE(Replay, AutoReplay, replayTimer, playSpeed, ReloadScene)

Ref<GameObject> GameRes::Instance(std::string_view path) { return SystemOpen::createObj(path, nullptr); }

Ref<GameObject> GameRes::Instance(std::string_view path, const glm::vec3& position, const glm::quat& rotation)
{
    const auto made = Instance(path);
    if (made) {
        made->transform->position = position;
        made->transform->rotation = rotation;
    }
    return made;
}

Ref<GameObject> SystemOpen::createObj(std::string_view path, Ref<GameObject> parent)
{
    const std::string_view name = path.substr(path.rfind('/') + 1);
    return templates.Has(std::string(name)) ? templates.Make(name, TheWorld(), parent) : nullptr;
}

Ref<GameObject> SystemOpen::SelectType(std::string_view path, Ref<GameObject> parent)
{
    if (currOpen)
        currOpen->Destroy();
    return currOpen = createObj(path, parent);
}

void UpdateTimer::Init(float seconds, std::function<void()> action)
{
    action_ = std::move(action);
    SetTime(seconds);
}

void UpdateTimer::SetTime(float seconds)
{
    time = seconds;
    curTime = 0;
}

void UpdateTimer::Update()
{
    curTime += TheWorld().clock.Delta();
    if (curTime < time)
        return;
    curTime = 0;
    if (action_)
        action_();
}

void Replay::OnStart()
{
    myScene = world.Get<Scenes>().Active();
    myTime.Init(replayTimer, [this] {
        if (AutoReplay)
            ReloadScene();
    });
    speed_ = world.clock.Scale(*this, playSpeed);
    if (const auto ui = world.Find<Ui>())
        ui->hotkey.Add(*this, &Replay::OnKey);
}

void Replay::OnKey(Key key)
{
    if (key == Key::Space)
        ReloadScene();
}

void Replay::OnFrame() { myTime.Update(); }

void Replay::ReloadScene() { world.Get<Scenes>().Load(myScene); }
