using System.Globalization;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Resource;

public enum ResStatus
{
    Created,
    Recycled,
    Destoryed, // sic
}

/// <summary>A reference-counted handle to an engine object, issued by a <see cref="ResFactory{TRes,T}"/>.</summary>
public class Res<T> where T : EngineObject
{
    public Res() { }

    public Res(uint uid, string name, T value)
    {
        UID = uid;
        Name = name;
        Value = value;
        Changeable = true;
        CreateTime = Now;
    }

    /// <summary>True if the object is a private copy that the owner may modify; false if it is shared.</summary>
    public bool Changeable { get; set; }

    /// <summary>In seconds of game time, as is <see cref="RecycleTime"/>.</summary>
    public float CreateTime { get; private set; }

    public float RecycleTime { get; private set; }

    /// <summary>Free for the handle's owner to use.</summary>
    public int ID { get; set; }

    public uint UID { get; set; }

    public uint RefCount { get; set; }

    /// <summary>The file's name without folder and extension.</summary>
    public string Name { get; set; } = "";

    public string Path { get; set; } = "";

    public ResStatus Status { get; private set; }

    public T? Value { get; set; }

    static float Now => App.Current.Clock.Time;

    public virtual void Reset()
    {
        CreateTime = Now;
        RefCount = 0;
        Status = ResStatus.Created;
    }

    public virtual void Recycle()
    {
        RecycleTime = Now;
        RefCount = 0;
        Status = ResStatus.Recycled;
    }

    public virtual void Destory() // sic
    {
        Value = null;
        Status = ResStatus.Destoryed;
    }
}

public sealed class MaterialRes : Res<Material>
{
    /// <param name="key">Must start with "_Float" or "_Color"; other keys are ignored.</param>
    /// <param name="value">A number, or comma-separated red, green and blue.</param>
    public void SetProperty(string key, string value)
    {
        if (MayChange()) Set(key, value);
    }

    public void SetProperty(IReadOnlyList<string> keys, IReadOnlyList<string> values)
    {
        if (!MayChange()) return;
        for (var i = 0; i < Math.Min(keys.Count, values.Count); i++) Set(keys[i], values[i]);
    }

    bool MayChange()
    {
        if (!Changeable) CustomDebug.LogError($"[资源]材质(name:{Name} uid:{UID})属性不能被修改！");
        return Changeable;
    }

    void Set(string key, string value)
    {
        if (Value?.Has(key) != true) return;
        if (key.StartsWith("_Float", StringComparison.Ordinal))
        {
            var isNumber = float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out var number);
            if (isNumber) Value.SetFloat(key, number);
        }
        else if (key.StartsWith("_Color", StringComparison.Ordinal) && value.TryPraseColor(out var color))
        {
            Value.SetColor(key, color);
        }
    }
}
