using CusProtobuf;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Stand-in: runs the tutorial.</summary>
public sealed class GuideLogicManager
{
    public static GuideLogicManager Instance => Shared.Of<GuideLogicManager>();

    public void Init() { }

    public void InitInfo(List<GuideECont> econtList) { }

    public void Update() { }

    public void LateUpdate() { }

    public void Reset(bool isResetRole) { }

    public void Destroy() => Shared.Forget<GuideLogicManager>();

    public void StartNode(int guideType) { }

    public void CompleteGuideReConnect() { }
}
