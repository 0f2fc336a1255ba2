#pragma once

#include <functional>
#include <string>

class Component;

/// One HTTP question of the publisher's services. The answer is empty after a failure and when none came within 20
/// seconds; a later one is ignored. Nobody hears it when the component that asked is gone.
class Responder {
public:
    static void CallServer(Component& asks, std::string address, std::function<void(const std::string& answer)> onCallOver);

    static constexpr double OutTime = 20;
};
