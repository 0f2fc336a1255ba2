#pragma once

#include "platform/component.h"

class Input;
class Label;

/// A test panel that requests battle servers from the master server one after the other, each over a new connection. `play --tools` shows
/// it.
class TestSpawner : public Component {
public:
    void StartSpawn();

private:
    void OnStart() override;
    Routine Spawn(int32_t count);

    Ref<Input> ip, port, count;
    Ref<Label> txtOutput;
    RoutineHandle spawning_;
};
