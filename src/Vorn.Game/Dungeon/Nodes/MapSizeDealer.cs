namespace Vorn.Core;

/// <summary>Gives the big map the bounds of the map's first size node.</summary>
public sealed class MapSizeDealer : AbstractDupInfoDealer
{
    MapSizeVO[]? mapSizeVOArray;

    public override void Init(CopyVOData copyVOData) => mapSizeVOArray = copyVOData.mapSizeVOArray;

    public override void Prepare()
    {
        if (mapSizeVOArray is [var size, ..]) MapRenderManager.Instance.SetMapSizeVO(size);
    }

    public override ETriggerType GetNodeTypeByID(int id) =>
        FirstNode(mapSizeVOArray, id, static size => size.id) is null ? ETriggerType.None : ETriggerType.MapSize;
}
