namespace Vorn.Core;

/// <summary>The local player's attribute values, such as "def". The scripts fill it.</summary>
public sealed class AttrManager
{
    readonly Dictionary<string, float> attrs = [];

    public static AttrManager Instance => Shared.Of<AttrManager>();

    /// <summary>Changes nothing unless both arrays have the same length.</summary>
    public void SetAttr(string?[]? keys, float[]? values)
    {
        if (keys == null || keys.Length != values?.Length) return;
        for (var i = 0; i < keys.Length; i++)
        {
            if (keys[i] is { } key) attrs[key] = values[i];
        }
    }

    /// <returns>0 for an unknown key.</returns>
    public float GetAttrValue(string key) => attrs.GetValueOrDefault(key);
}
