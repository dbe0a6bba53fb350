/*
 * Holds a login-stage role whose entity and model both follow from its career; the constructor
 * stores only the uid, and Init supplies the rest.
 */
using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>A role on the login stage.</summary>
[ForScripts]
public sealed class OnLineLoginActorData : ActorData
{
    public OnLineLoginActorData(uint guid) => GUID = guid;

    public override EActorType ActorType => EActorType.LoginActor;

    public void Init(PPlayerProp? playerProp)
    {
        // The properties go in first because the career lookups read this record.
        SetPlayerProp(playerProp);
        ReadTables();
    }

    public override void SetBaseInfo() => EntityID = Career.EntityOf(this);

    public override void SetModelInfo() => UseModel(Career.ModelOf(this));
}
