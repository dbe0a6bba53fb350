/*
 * Keeps the map's born records from Init and answers lookups by node id, searching the array anew
 * for each call.
 */
using System.Numerics;

namespace Vorn.Core;

/// <summary>The points at which the server places arriving players.</summary>
public sealed class BornPointDealer : AbstractDupInfoDealer
{
    PlayerBornVO[]? bornPointArray;

    public override void Init(CopyVOData copyVOData) => bornPointArray = copyVOData.playerBornVOArray;

    /// <summary>
    /// An unknown id gives the zero vector; GetNodeTypeByID tells it from a point at the origin.
    /// </summary>
    public override Vector3 GetPointByID(int id) => Find(id)?.position ?? Vector3.Zero;

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.PlayerBorn;

    PlayerBornVO? Find(int id) => FirstNode(bornPointArray, id, static point => point.id);
}
