namespace Vorn.Core;

/// <summary>Plays the music of the map's row while the map loads, and from then on that of its first music node.</summary>
public sealed class BGMDealer : AbstractDupInfoDealer
{
    PlayBGMVO[]? playBGMVOArray;
    StopBGMVO[]? stopBGMVOArray;
    AudioInstance? bgmInstance;

    public override void Init(CopyVOData copyVOData)
    {
        (playBGMVOArray, stopBGMVOArray) = (copyVOData.playBGMVOArray, copyVOData.stopBGMVOArray);
        if (DupTable.GetDupConfigByID(LevelManager.Instance.CurrentDupID) is not { } row) return;
        Play(UIIDTable.GetAudioNameByID((int)row.bgm));
    }

    public override void Prepare()
    {
        if (playBGMVOArray is [var first, ..]) Play(first.bgmName);
    }

    public override void Destroy()
    {
        if (bgmInstance != null) AudioManager.Instance.StopSound(bgmInstance);
        bgmInstance = null;
    }

    public override ETriggerType GetNodeTypeByID(int id) =>
        FirstNode(playBGMVOArray, id, static node => node.id) != null ? ETriggerType.PlayBGM
        : FirstNode(stopBGMVOArray, id, static node => node.id) != null ? ETriggerType.StopBGM
        : ETriggerType.None;

    void Play(string? name)
    {
        if (!string.IsNullOrEmpty(name)) bgmInstance = AudioManager.Instance.PlayBGSound(name);
    }
}
