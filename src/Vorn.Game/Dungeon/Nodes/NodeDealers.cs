namespace Vorn.Core;

static class NodeDealers
{
    /// <summary>
    /// The dealers in dispatch order: the first to claim a node event or to answer a query wins. A comment holds the slot of
    /// each dealer that is not built yet.
    /// </summary>
    public static AbstractDupInfoDealer[] CreateAll() =>
    [
        new TransferOutDealer(),
        new CameraDealer(),
        new NPCDealer(),
        new VirtualPointDealer(),
        // MapSizeDealer
        // BGMDealer
        new GuideDealer(),
        // AINavDealer
        new BornPointDealer(),
        new FogDealer(),
        // SafeAeraDealer
        // BlockWallDealer
        // ActiveStoryDealer
        new ClientBornDealer(),
        // SameSideDealer
        // SnareDealer
        new NpcMoveDealer(),
        // SceneAIDealer
        // PlaySceneAIDealer
        // MorphDealer
        // DrossDressDealer
        new CameraStaticDealer(),
    ];
}
