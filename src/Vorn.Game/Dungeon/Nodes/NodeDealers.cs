namespace Vorn.Core;

static class NodeDealers
{
    /// <summary>The dealers in dispatch order: the first to claim a node event or to know a queried node wins.</summary>
    public static AbstractDupInfoDealer[] CreateAll() =>
    [
        new TransferOutDealer(),
        new CameraDealer(),
        new NPCDealer(),
        new VirtualPointDealer(),
        new MapSizeDealer(),
        new BGMDealer(),
        new GuideDealer(),
        new AINavDealer(),
        new BornPointDealer(),
        new FogDealer(),
        new SafeAeraDealer(),
        new BlockWallDealer(),
        new ActiveStoryDealer(),
        new ClientBornDealer(),
        new SameSideDealer(),
        new SnareDealer(),
        new NpcMoveDealer(),
        new SceneAIDealer(),
        new PlaySceneAIDealer(),
        new MorphDealer(),
        new DrossDressDealer(),
        new CameraStaticDealer(),
    ];
}
