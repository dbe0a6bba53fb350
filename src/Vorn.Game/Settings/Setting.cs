using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A choice that is kept in the preferences and acted upon at once. Before it is loaded it is 0 or null.</summary>
/// <param name="apply">Tells whoever acts on it.</param>
abstract class Setting<T>(string key, Action<T>? apply)
{
    T? value;

    /// <summary>Set to what it is already, it neither saves nor applies anything.</summary>
    public T? Value
    {
        get => value;
        set
        {
            if (!EqualityComparer<T>.Default.Equals(value, this.value)) Change(value!);
        }
    }

    public bool Saved => Preferences.Has(key);

    protected static Preferences Preferences => App.Current.Preferences;

    protected string Key => key;

    /// <summary>Takes what was saved, or else a default, which is saved.</summary>
    public void Load(T otherwise)
    {
        if (!Saved) Write(otherwise);
        Value = Read(otherwise);
    }

    /// <summary>Loads it and applies it in any case: those who act on it know no value yet.</summary>
    public void LoadAndApply(T otherwise) => Change(Read(otherwise));

    protected abstract T Read(T otherwise);

    protected abstract void Write(T changed);

    void Change(T changed)
    {
        Write(changed);
        value = changed;
        apply?.Invoke(changed);
    }
}

class IntSetting(string key, Action<int>? apply = null) : Setting<int>(key, apply)
{
    protected override int Read(int otherwise) => Preferences.GetInt(Key, otherwise);

    protected override void Write(int changed) => Preferences.SetInt(Key, changed);
}

/// <summary>How much detail is shown. Others look up their limits by it, so one that was saved out of range is brought back.</summary>
sealed class LevelSetting() : IntSetting("DisplayLevelString", static level => GlobalLOD.ChangeLODLevel(level))
{
    public const int Lowest = 1, Highest = 5;

    protected override int Read(int otherwise) => Math.Clamp(base.Read(otherwise), Lowest, Highest);
}

sealed class FloatSetting(string key, Action<float> apply) : Setting<float>(key, apply)
{
    protected override float Read(float otherwise) => Preferences.GetFloat(Key, otherwise);

    protected override void Write(float changed) => Preferences.SetFloat(Key, changed);
}

sealed class TextSetting(string key) : Setting<string>(key, apply: null)
{
    protected override string Read(string otherwise) => Preferences.GetString(Key, otherwise);

    protected override void Write(string changed) => Preferences.SetString(Key, changed);
}
