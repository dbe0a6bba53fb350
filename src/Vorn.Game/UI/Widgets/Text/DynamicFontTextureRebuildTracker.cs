/*
 * Collects font atlas rebuilds as they are reported and answers them once per late update.
 * Font.Rebuilt leads to OnFontTextureRebuilt, which marks the font's node, and OnLateUpdate
 * rebuilds the texts of marked fonts and clears the mark. OnCreated admits one live tracker,
 * recorded in the shared InstanceHolder.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Tracks fonts whose glyph atlas was rebuilt, and rebuilds their texts in the late update.</summary>
public sealed class DynamicFontTextureRebuildTracker : Component
{
    /// <summary>In the order of each font's first atlas rebuild.</summary>
    readonly List<FontUpdateNode> m_FontUpdateList = [];

    static InstanceHolder Holder => Shared.Of<InstanceHolder>();

    /// <summary>Rebuilds the texts of all tracked fonts unconditionally.</summary>
    public void ForceRebuildFont()
    {
        // FindAll makes a new list, so a node added while texts are rebuilt does not break this
        // loop.
        foreach (var node in m_FontUpdateList.FindAll(static node => node.font.Exists()))
        {
            node.font.RebuildTexts();
            CustomDebug.Log2File($"Force rebuild text for font \"{node.font.Name}\".", LogLevel.Info);
        }
        CustomDebug.Log2File("Force rebuild all text ok!", LogLevel.Info);
    }

    public void OnFontTextureRebuilt(Font font)
    {
        // One node per font: several atlas rebuilds before the late update cost a single
        // RebuildTexts.
        if (m_FontUpdateList.Find(node => node.font == font) is { } known) known.Validate();
        else m_FontUpdateList.Add(new FontUpdateNode(font));
    }

    protected override void OnCreated()
    {
        if (Holder.Instance.Exists())
        {
            App.Log.Error("There is only one DynamicFontTextureRebuildTracker instance allowed!");
            // Destroyed before it subscribes, so a second tracker never receives font events.
            DestroyComponent();
            return;
        }
        Holder.Instance = this;
        Font.Rebuilt += OnFontTextureRebuilt;
    }

    protected override void OnLateUpdate()
    {
        // By index: rebuilding texts may rebuild another atlas, which adds a node.
        for (var i = 0; i < m_FontUpdateList.Count; i++)
        {
            var node = m_FontUpdateList[i];
            if (!node.NeedUpdate) continue;
            node.font.RebuildTexts();
            // Cleared after the rebuild, so an event that RebuildTexts raises for this same font
            // does not cause another pass. A font earlier in the list that gets marked now waits
            // for the next late update.
            node.Invalidate();
            if (!StaticModuleFunc.IsLogFontDebug) continue;
            var atlas = node.font.Atlas;
            App.Log.Info($"Texture of dynamic font \"{node.font.Name}\" is enlarged to {atlas.Width}x{atlas.Height}.");
        }
    }

    /// <summary>
    /// The static event would otherwise keep calling the destroyed tracker.
    /// </summary>
    protected override void OnDestroyed() => Font.Rebuilt -= OnFontTextureRebuilt;

    sealed class FontUpdateNode
    {
        bool m_FontTextureRebuilt;

        public FontUpdateNode(Font font)
        {
            this.font = font;
            Validate();
        }

        public Font font { get; }

        /// <summary>
        /// A destroyed font keeps its node but is skipped.
        /// </summary>
        public bool NeedUpdate => m_FontTextureRebuilt && font.Exists();

        public void Validate() => m_FontTextureRebuilt = true;

        public void Invalidate() => m_FontTextureRebuilt = false;
    }

    sealed class InstanceHolder
    {
        public DynamicFontTextureRebuildTracker? Instance;
    }
}
