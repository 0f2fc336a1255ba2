#include "features/tutorials/model/newbienoserver.h"
#include "net/socketcontroller.h"
#include "testing/run.h"

#include <fstream>

/// Records the script for players who play the tutorial without the game server. While a tour plays the tutorial, the server's replies are
/// written into the table base_newbie. This must be repeated after each change of the tutorial, of missions or of early battles:
///
///     build/daily/play --tour src/features/tutorials/tests/record.txt
namespace {

/// Answers the client's requests in place of the server, as the offline script does, and records each reply.
class Recorder {
public:
    explicit Recorder(tour::Run& run)
        : client_(run.TheClient())
        , player_(client_.game.Find(run.Account()))
    {
        Note("Main.test", {});
        SocketController::answersOffline = [this](std::string_view api, const json::object& parms, const SocketController::Answered& then) {
            if (NewBieNoServer::IsIgnored(api))
                return true;
            const json::object reply = Note(api, parms);
            json::object loaded = reply;
            SocketController::before(loaded);
            if (then)
                then(reply);
            return true;
        };
    }
    ~Recorder() { SocketController::answersOffline = nullptr; }
    Recorder(const Recorder&) = delete;
    Recorder& operator=(const Recorder&) = delete;

    void Write(const std::filesystem::path& file) const
    {
        std::ofstream out(file);
        out << "id\tstep\tstepForLogin\tapi\tparms\treJson\n";
        for (size_t i = 0; i < rows_.size(); ++i) {
            const Row& row = rows_[i];
            out << fmt::format("{}\t{}\t{}\t{}\t{}\t{}\n", i + 1, row.step, row.resumes, row.api, row.parms, row.reply);
        }
    }

private:
    struct Row {
        int32_t step, resumes; // `resumes`: the step from which the script continues after a login
        std::string api, parms, reply;
    };

    json::object Note(std::string_view api, const json::object& parms)
    {
        const json::object before = player_.All();
        json::object reply = client_.servers.Act(player_, api, parms);
        for (const char* clock : { "serverTime", "dayZero", "timezone" }) // the client updates these values by itself
            reply.erase(clock);
        const bool isStep = rows_.empty() || (player_.All() != before && !ComesByItself(api));
        // A player who logs in again has to start the battle again.
        const int32_t resumes = isStep && api != "Copy.goFight" ? steps_ : steps_ - 1;
        const int32_t step = isStep ? steps_++ : NewBieNoServer::anytime;
        Row row { step, resumes, std::string(api), json::serialize(parms), Filled(reply) };
        const auto isSame
            = [&row](const Row& known) { return known.api == row.api && known.parms == row.parms && known.reply == row.reply; };
        if (isStep || std::ranges::none_of(rows_, isSame))
            rows_.push_back(std::move(row));
        return reply;
    }

    /// Returns whether the client sends this request whenever the player arrives in town, without an action of the player. Such requests
    /// must not advance the script.
    static bool ComesByItself(std::string_view api)
    {
        constexpr std::array<std::string_view, 6> known { "Plan.getData", "Plot.update", "Main.UpOldLv", "BoxFree.init",
            "RechargeGift.GetData", "Mail.MyMails" };
        return std::ranges::find(known, api) != known.end();
    }

    /// Returns the reply as text, with placeholders for values that differ between players.
    std::string Filled(json::value reply) const
    {
        const json::object& user = player_.All().at("user").as_object();
        Mark(reply, user.at("uid"), "#uid#");
        if (json::value* own = reply.as_object().if_contains("user")) {
            Mark(*own, user.at("name"), "#name#");
            if (json::value* role = own->as_object().if_contains("roleId"))
                *role = "#roleid#";
        }
        return json::serialize(reply);
    }

    static void Mark(json::value& place, const json::value& what, const char* mark)
    {
        if (place == what)
            place = mark;
        else if (json::object* object = place.if_object())
            std::ranges::for_each(*object, [&](auto& member) { Mark(member.value(), what, mark); });
        else if (json::array* array = place.if_array())
            std::ranges::for_each(*array, [&](json::value& each) { Mark(each, what, mark); });
    }

    Client& client_;
    server::Player& player_;
    std::vector<Row> rows_;
    int32_t steps_ = 0;
};

void Record(tour::Run& run, const tour::Args& args)
{
    const Recorder recorder(run);
    run.Do({ "follow" });
    recorder.Write(args[0]);
}

/// From the next login on, the player plays the tutorial without the server.
void GoOffline(tour::Run& run, const tour::Args&) { run.TheClient().game.Find(run.Account()).Record("baseInit")["newBieUnused"] = 0; }

const tour::Words words { { "offline", "from the next login on, the lessons are answered on the device", GoOffline },
    { "record FILE", "does what the forced tutorial points at, and writes the server's answers as base_newbie", Record } };

}
