using CusProtobuf;

namespace Vorn.Core;

/// <summary>The server drives a wedding's dialogue with the map's counters: each value is a row of the dialogue table.</summary>
static class WeddingDialog
{
    /// <summary>Puts the lines that the node's actor speaks into its bubble. An unknown row ends the list.</summary>
    public static void OnStoryDialogUpdate(List<PPlayCount> counters, WeddingEle? couple, int actorID, Bubble bubble)
    {
        foreach (var counter in counters)
        {
            if (StoryDialogTable.GetStoryDialogConfigByID((int)counter.value) is not { } row) return;
            if (counter.key == row.data && IsSpeaker(row, actorID) && TextOf(row, couple) is { } text) bubble.Set(text);
        }
    }

    static bool IsSpeaker(StoryDialogECont row, int actorID) => row.data switch
    {
        "round1" => StoryDialogTable.GetStoryActList((int)row.id).Contains(actorID),
        "round2" => actorID == 0,
        "round3" => actorID == 1,
        _ => false,
    };

    static string? TextOf(StoryDialogECont row, WeddingEle? couple)
    {
        if (TextTable.GetTextByID((int)row.textId) is not { Length: > 0 } text) return null;
        var format = text.Replace("%s", "{0}", StringComparison.Ordinal);
        return couple != null && WeddingPartner.InSlot(couple, (int)row.consObject - 1) is { } partner
            ? CustomDebug.SafeFormat(format, partner.Nick)
            : format;
    }
}
