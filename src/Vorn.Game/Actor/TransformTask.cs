namespace Vorn.Core;

/// <summary>The progress of a morph or a change of costume. The entity factory chooses the model by its state.</summary>
public sealed class TransformTask
{
    public enum ETransTaskState
    {
        Wait,
        TryTrans,
        Loading,
        TransFinish,
        TryTransBack,
        BackLoading,
        TryCrossDress,
        TryCrossDressBack,
    }

    /// <summary>0 leads back to the actor's normal model.</summary>
    public uint targetEntityID { get; private set; }

    public ETransTaskState state { get; set; }

    /// <summary>Returns whether the target changed.</summary>
    public bool SetTargetID(uint targetEntityID)
    {
        if (targetEntityID == this.targetEntityID) return false;
        this.targetEntityID = targetEntityID;
        return true;
    }

    /// <summary>Records that a model has loaded, unless a newer request has set another state in the meantime.</summary>
    internal void FinishLoading(ETransTaskState loading, ETransTaskState finished)
    {
        if (state == loading) state = finished;
    }
}
