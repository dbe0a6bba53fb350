/*
 * Lends out queue cells and takes them back hidden, so that their panels are reused rather than
 * requested again.
 */
namespace Vorn.UI;

/// <summary>A pool of idle cells of one cell type.</summary>
public sealed class DQueueArtContainer
{
    readonly Queue<DQueueArtContent> artContentQueue = [];
    readonly DynamicQueueContainer container;
    readonly TypeAndSize type;
    /// <summary>
    /// Never decreases, so each new cell's trigger id differs from earlier ones.
    /// </summary>
    int indexToCount;

    internal DQueueArtContainer(DynamicQueueContainer container, TypeAndSize type)
    {
        this.container = container;
        this.type = type;
    }

    public DQueueArtContent GetArtContent() =>
        artContentQueue.TryDequeue(out var idle) ? idle : new DQueueArtContent(container, type, indexToCount++);

    public void Recycle(DQueueArtContent dac)
    {
        // Also unbinds the entry, so a panel that loads while idle gets no content.
        dac.Hide();
        artContentQueue.Enqueue(dac);
    }

    /// <summary>
    /// Destroys only idle cells; those still lent out must be recycled first.
    /// </summary>
    public void OnDestroy()
    {
        while (artContentQueue.TryDequeue(out var idle)) idle.Destroy();
    }
}
