using Microsoft.AspNetCore.Http;

namespace Vorn.Server;

/// <summary>What clients ask and tell the web back end while they start.</summary>
sealed class StartUp
{
    readonly Action<string> log;

    public StartUp(BackEnd backEnd, Action<string> log)
    {
        this.log = log;
        backEnd.On("UserLog.reportStep", TakeReport);
        backEnd.On("Server.getBringPackage", IsShown);
        backEnd.On("Source.getStrongSource", FindNewerProgram);
    }

    Answer TakeReport(IFormCollection form)
    {
        // Steps are small numbers; nothing else gets into the log.
        if (!byte.TryParse(form["type"], out var step)) return Answer.Failed("wrong_type");
        log($"A client has reached step {step} of its start");
        return Answer.Success();
    }

    /// <summary>Whether clients show the progress of loading (1), the way to the community (2), and tips while they wait (3).</summary>
    static Answer IsShown(IFormCollection form) =>
        form["screening_id"].ToString() is "1" or "2" or "3" ? Answer.Success(1) : Answer.Failed("unknown_screening_id");

    /// <summary>A success would keep the player out until he has installed a newer program.</summary>
    static Answer FindNewerProgram(IFormCollection form) => Answer.Failed("up_to_date");
}
