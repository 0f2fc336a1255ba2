#include "socketcontroller.h"

#include <stdexcept>

bool SocketController::isServerMode = false;
bool SocketController::isUpdateBlock = false;
json::object SocketController::updateData;

namespace { [[noreturn]] void NotYet() { throw std::logic_error("not built yet"); } }

void SocketController::api(std::string_view, json::object, Answered, Refused, Curtain) { NotYet(); }
void SocketController::api2(std::string_view, json::object) { NotYet(); }
void SocketController::AddGetDbData(std::string_view) { NotYet(); }
void SocketController::AddGetDbData(const std::vector<std::string>&) { NotYet(); }
void SocketController::connectWorld(Answered) { NotYet(); }
void SocketController::connectGame(Answered) { NotYet(); }
void SocketController::showLoading() { NotYet(); }
void SocketController::hideLoading() { NotYet(); }
void SocketController::initLoadTip() { NotYet(); }
SocketController::Result SocketController::before(json::object) { NotYet(); }
void SocketController::WhenLoaded(std::function<void()> work) { work(); }
