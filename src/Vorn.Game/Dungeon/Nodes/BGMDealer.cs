namespace Vorn.Core;

/// <summary>Plays the music of the map's row while the map loads, and from then on that of its first music node.</summary>
public sealed class BGMDealer : AbstractDupInfoDealer
{
    /// <summary>Oldest first. Music that was replaced is silent, but keeps its clip loaded until it is stopped.</summary>
    readonly List<AudioInstance> started = [];

    PlayBGMVO[]? playBGMVOArray;
    StopBGMVO[]? stopBGMVOArray;

    public override void Init(CopyVOData copyVOData)
    {
        playBGMVOArray = copyVOData.playBGMVOArray;
        stopBGMVOArray = copyVOData.stopBGMVOArray;
        if (DupTable.GetDupConfigByID(LevelManager.Instance.CurrentDupID) is not { } row) return;
        Play(UIIDTable.GetAudioNameByID((int)row.bgm));
    }

    public override void Prepare()
    {
        if (playBGMVOArray is [var first, ..]) Play(first.bgmName);
    }

    public override void Destroy()
    {
        foreach (var music in started) AudioManager.Instance.StopSound(music);
        started.Clear();
    }

    public override ETriggerType GetNodeTypeByID(int id) =>
        FirstNode(playBGMVOArray, id, static node => node.id) != null ? ETriggerType.PlayBGM
        : FirstNode(stopBGMVOArray, id, static node => node.id) != null ? ETriggerType.StopBGM
        : ETriggerType.None;

    /// <summary>Music that is already playing goes on, so that a reconnect doesn't restart it.</summary>
    void Play(string? name)
    {
        if (string.IsNullOrEmpty(name)) return;
        var audio = AudioManager.Instance;
        if (started is [.., { IsInUsed: true }] && audio.isBGPlaying(name)) return;
        if (audio.PlayBGSound(name) is { } music) started.Add(music);
    }
}
