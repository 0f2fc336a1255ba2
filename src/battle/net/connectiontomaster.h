#pragma once

#include "battle/net/masterconnection.h"
#include "platform/component.h"

namespace Keelhall::MasterServer {

/// Connects the process to the master server, and connects it again whenever the line breaks, without limit. It tells
/// nobody about failures: whoever needs the line looks whether it is up, and sets a limit of his own.
class ConnectionToMaster : public Component {
public:
    /// Null until somebody made one.
    static Ref<ConnectionToMaster> I();

    /// Drops what there is and begins afresh, with the address as it is now.
    void ConnectToServer();
    void Disconnect();
    MasterConnection& GetConnection() const;

    std::string ServerIp = "127.0.0.1"; // the program's arguments may name another master server
    int32_t ServerPort = 5000;
    bool ReadMasterServerAddressFromCmd = true;
    bool ConnectOnStart = false, connectOnEnable = false, disConnectOnDisable = false;
    /// Seconds between two tries: the first time so many, then twice as many each time, up to the most.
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
