using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A setting that is stored in the preferences and applied on change. It is 0 or null until loaded.</summary>
/// <param name="apply">Called with the new value.</param>
abstract class Setting<T>(string key, Action<T>? apply)
{
    T? value;

    /// <summary>The value is not the saved one; see <see cref="Override"/>.</summary>
    bool isOverridden;

    /// <summary>Assigning the current value neither saves nor applies it, unless it is an override.</summary>
    public T? Value
    {
        get => value;
        set
        {
            if (isOverridden || !EqualityComparer<T>.Default.Equals(value, this.value)) Change(value!);
        }
    }

    public bool Saved => Preferences.Has(key);

    protected static Preferences Preferences => App.Current.Preferences;

    protected string Key => key;

    /// <summary>Loads the saved value, first saving the default if there is none.</summary>
    public void Load(T defaultValue)
    {
        if (!Saved) Write(defaultValue);
        Value = Read(defaultValue);
    }

    /// <summary>Loads the value and applies it even if unchanged, because its consumers have no value yet.</summary>
    public void LoadAndApply(T defaultValue) => Change(Read(defaultValue));

    /// <summary>Applies a value until the end of the run. The saved value remains.</summary>
    public void Override(T newValue)
    {
        value = newValue;
        isOverridden = true;
        apply?.Invoke(newValue);
    }

    protected abstract T Read(T defaultValue);

    protected abstract void Write(T newValue);

    void Change(T newValue)
    {
        Write(newValue);
        value = newValue;
        isOverridden = false;
        apply?.Invoke(newValue);
    }
}

class IntSetting(string key, Action<int>? apply = null) : Setting<int>(key, apply)
{
    protected override int Read(int defaultValue) => Preferences.GetInt(Key, defaultValue);

    protected override void Write(int newValue) => Preferences.SetInt(Key, newValue);
}

/// <summary>The graphics detail level. It is used as an array index, so a saved value is clamped to the valid range.</summary>
sealed class LevelSetting() : IntSetting("DisplayLevelString", static level => GlobalLOD.ChangeLODLevel(level))
{
    public const int Lowest = 1, Highest = 5;

    protected override int Read(int defaultValue) => Math.Clamp(base.Read(defaultValue), Lowest, Highest);
}

sealed class FloatSetting(string key, Action<float> apply) : Setting<float>(key, apply)
{
    protected override float Read(float defaultValue) => Preferences.GetFloat(Key, defaultValue);

    protected override void Write(float newValue) => Preferences.SetFloat(Key, newValue);
}

sealed class TextSetting(string key) : Setting<string>(key, apply: null)
{
    protected override string Read(string defaultValue) => Preferences.GetString(Key, defaultValue);

    protected override void Write(string newValue) => Preferences.SetString(Key, newValue);
}
