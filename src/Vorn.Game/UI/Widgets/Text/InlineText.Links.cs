using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Taps on its links.</summary>
public sealed partial class InlineText
{
    /// <summary>How far a finger may move between press and release, in pixels.</summary>
    const float TapReach = 1;

    Vector2 pressPos;

    public void OnFingerPress(int messageID, Vector2 vec) => pressPos = vec;

    /// <param name="order">That of the panel which was meant.</param>
    /// <param name="uiPnlOrder">That of the panel in which the text is.</param>
    public void OnFingerRelease(int messageID, Vector2 vec, int order, int uiPnlOrder)
    {
        if (order == uiPnlOrder && Vector2.Distance(vec, pressPos) <= TapReach) OnPointerClick(vec);
    }

    /// <summary>Tells all who listen which link lies there, if any does.</summary>
    /// <param name="pos">In pixels of the screen.</param>
    public void OnPointerClick(Vector2 pos)
    {
        if (CamManager.Instance.UICam is not { } camera) return;
        var place = Transform.Rect!.FromScreen(pos, camera);
        var link = markup.splitList.OfType<LinkSplitString>().FirstOrDefault(link => link.boxes.Exists(box => box.Contains(place)));
        if (link == null) return;
        NotificationManager.Instance.PostMessage(ENotificationInfo.hrefClickMsg, new HrefMsgInfo(link.id, link.name, link.arg));
    }
}
