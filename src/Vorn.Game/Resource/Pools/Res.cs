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

/// <summary>A counted hold of an engine object, handed out by a <see cref="ResFactory{TRes,T}"/>.</summary>
public class Res<T> where T : EngineObject
{
    public Res() { }

    public Res(uint uid, string name, T value)
    {
        (UID, Name, Value, Changeable) = (uid, name, value, true);
        CreateTime = Now;
    }

    /// <summary>The object is the holder's own, to change as he likes; else others see it, too.</summary>
    public bool Changeable { get; set; }

    /// <summary>In seconds of game time, like all times here.</summary>
    public float CreateTime { get; private set; }

    public float RecycleTime { get; private set; }

    /// <summary>For the holder's own use.</summary>
    public int ID { get; set; }

    public uint UID { get; set; }

    public uint RefCount { get; set; }

    /// <summary>The file's name without folder and extension.</summary>
    public string Name { get; set; } = "";

    public string Path { get; set; } = "";

    public ResStatus Status { get; private set; }

    public T? Value { get; set; }

    static float Now => App.Current.Clock.Time;

    public virtual void Reset() => (CreateTime, RefCount, Status) = (Now, 0, ResStatus.Created);

    public virtual void Recycle() => (RecycleTime, RefCount, Status) = (Now, 0, ResStatus.Recycled);

    public virtual void Destory() => (Value, Status) = (null, ResStatus.Destoryed); // sic
}

public sealed class MaterialRes : Res<Material>
{
    /// <param name="key">Begins with "_Float" or "_Color"; others change nothing.</param>
    /// <param name="value">A number, or red, green and blue parted by commas.</param>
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
