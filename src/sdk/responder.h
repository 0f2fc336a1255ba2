#pragma once

#include <functional>
#include <string>

class Component;

/// Sends an HTTP request to the publisher's services. The answer is empty after a failure, or if there was none within 20 seconds; a later
/// one is ignored. The callback isn't called if the component that has asked no longer exists.
class Responder {
public:
    static void CallServer(Component& asks, std::string address, std::function<void(const std::string& answer)> onCallOver);

    static constexpr double OutTime = 20;
};
