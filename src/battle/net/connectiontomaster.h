#pragma once

#include "battle/net/masterconnection.h"
#include "platform/component.h"

namespace Keelhall::MasterServer {

/// Keeps this process connected to the master server. It reconnects without limit whenever the connection is lost, and doesn't report
/// failures. Code that needs the connection must test it, and set its own time limit.
class ConnectionToMaster : public Component {
public:
    /// The only instance, or null if none has been created.
    static Ref<ConnectionToMaster> I();

    /// Closes the present connection and starts a new one with the present address.
    void ConnectToServer();
    void Disconnect();
    MasterConnection& GetConnection() const;

    std::string ServerIp = "127.0.0.1"; // can be overridden by the program's arguments
    int32_t ServerPort = 5000;
    bool ReadMasterServerAddressFromCmd = true;
    bool ConnectOnStart = false, connectOnEnable = false, disConnectOnDisable = false;
    /// Seconds between two attempts. The pause doubles after each attempt, up to the maximum.
    float MinTimeToConnect = 0.5f, MaxTimeToConnect = 4;

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override { GetConnection().Update(); }
    void OnDisable() override;
    void Begin();
    void Connected();
    void Disconnected() { timeToConnect_ = MinTimeToConnect; }
    Routine StartConnection();

    RoutineHandle connecting_;
    float timeToConnect_ = 0.5f;
};

}
