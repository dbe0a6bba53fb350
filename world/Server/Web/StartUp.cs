using Microsoft.AspNetCore.Http;

namespace Vorn.Server;

/// <summary>Handles the web requests that clients make during startup.</summary>
sealed class StartUp
{
    readonly Action<string> log;

    public StartUp(BackEnd backEnd, Action<string> log)
    {
        this.log = log;
        backEnd.On("UserLog.reportStep", TakeReport);
        backEnd.On("Server.getBringPackage", GetFeatureSwitch);
        backEnd.On("Source.getStrongSource", CheckForcedUpdate);
    }

    ApiResponse TakeReport(IFormCollection form)
    {
        // Parse the step as a number, so that clients can't write arbitrary text to the log.
        if (!byte.TryParse(form["type"], out var step)) return ApiResponse.Failed("wrong_type");
        log($"A client has reached step {step} of its start");
        return ApiResponse.Success();
    }

    /// <summary>Feature switches: loading progress (1), the community link (2) and loading tips (3). All are enabled.</summary>
    static ApiResponse GetFeatureSwitch(IFormCollection form) =>
        form["screening_id"].ToString() is "1" or "2" or "3"
            ? ApiResponse.Success(1)
            : ApiResponse.Failed("unknown_screening_id");

    /// <summary>Always fails: a success response would force the player to install a newer client.</summary>
    static ApiResponse CheckForcedUpdate(IFormCollection form) => ApiResponse.Failed("up_to_date");
}
