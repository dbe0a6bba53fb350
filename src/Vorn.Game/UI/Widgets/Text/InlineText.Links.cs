using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Handles taps on links.</summary>
public sealed partial class InlineText
{
    /// <summary>Maximum distance between press and release, in pixels.</summary>
    const float MaxTapDistance = 1;

    Vector2 pressPos;

    public void OnFingerPress(int messageID, Vector2 vec) => pressPos = vec;

    /// <param name="order">Sorting order of the panel that the touch targets.</param>
    /// <param name="uiPnlOrder">Sorting order of the panel that contains this text.</param>
    public void OnFingerRelease(int messageID, Vector2 vec, int order, int uiPnlOrder)
    {
        if (order == uiPnlOrder && Vector2.Distance(vec, pressPos) <= MaxTapDistance) OnPointerClick(vec);
    }

    /// <summary>Posts hrefClickMsg if there is a link at the position.</summary>
    /// <param name="pos">In screen pixels.</param>
    public void OnPointerClick(Vector2 pos)
    {
        if (CamManager.Instance.UICam is not { } camera) return;
        var localPoint = Transform.Rect!.ScreenToLocal(pos, camera);
        var link = markup.splitList.OfType<LinkSplitString>()
            .FirstOrDefault(link => link.boxes.Exists(box => box.Contains(localPoint)));
        if (link == null) return;
        NotificationManager.Instance.PostMessage(ENotificationInfo.hrefClickMsg, new HrefMsgInfo(link.id, link.name, link.arg));
    }
}
