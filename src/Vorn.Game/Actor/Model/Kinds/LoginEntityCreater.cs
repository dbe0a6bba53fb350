namespace Vorn.Core;

/// <summary>A role on the login stage.</summary>
public sealed class LoginEntityCreater : ActorEntityCreater
{
    public LoginEntityCreater(Actor act) : base(act)
    {
        needDressLight = true;
        autoSetProp = true;
    }
}
