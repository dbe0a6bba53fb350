using Vorn.Engine;

namespace Vorn.UI;

/// <summary>A canvas outside the HUD's, so that its notices also show over menus. It is created on first use.</summary>
sealed class NoticeCanvas(string name, int sortingOrder)
{
    SceneObject? root;

    public SceneObject Root
    {
        get
        {
            if (root.Exists()) return root;
            root = App.Current.World.Create(name);
            UIRoot.Instance.AddCanvas(root, sortingOrder);
            UIRoot.Instance.AddUIChild(root);
            return root;
        }
    }
}
