/*
 * Carries one field of a Lua table row into the typed C# caches. Lua calls a setter, which records
 * name, type code and value; CacheField then switches on the code to choose the cache and queues
 * the record for reuse. A queued record is cleared when it is next handed out, not when it is
 * returned.
 */
using Vorn.Script;

namespace Vorn.Core;

/// <summary>One field of a table row passed from Lua, which fills it by calling the setter for its type.</summary>
[ForScripts]
public sealed class TableDataReq
{
    /// <summary>
    /// A new record has type 0 and a cleared one -1. Neither matches a code here, so CacheField
    /// stores nothing for a record that no setter has filled.
    /// </summary>
    internal const int Text = 1, UInt = 2, ULong = 3, Int = 4, Long = 5, Float = 6, Double = 7;

    /// <summary>Selects which value property is valid; -1 for none.</summary>
    public int fieldType { get; set; }
    public string? fieldName { get; set; }
    public string? stringValue { get; set; }
    public uint uintValue { get; set; }
    public ulong ulongValue { get; set; }
    public int intValue { get; set; }
    public long longValue { get; set; }
    public float floatValue { get; set; }
    public double doubleValue { get; set; }

    /// <summary>
    /// Like the other setters, writes only its own value property. After a second setter call,
    /// fieldType selects the newer value while the older one stays behind until ClearData.
    /// </summary>
    public void SetStringData(string name, string value)
    {
        fieldName = name;
        fieldType = Text;
        stringValue = value;
    }

    public void SetUIntData(string name, uint value)
    {
        fieldName = name;
        fieldType = UInt;
        uintValue = value;
    }

    public void SetULongData(string name, ulong value)
    {
        fieldName = name;
        fieldType = ULong;
        ulongValue = value;
    }

    public void SetIntData(string name, int value)
    {
        fieldName = name;
        fieldType = Int;
        intValue = value;
    }

    public void SetLongData(string name, long value)
    {
        fieldName = name;
        fieldType = Long;
        longValue = value;
    }

    public void SetFloatData(string name, float value)
    {
        fieldName = name;
        fieldType = Float;
        floatValue = value;
    }

    public void SetDoubleData(string name, double value)
    {
        fieldName = name;
        fieldType = Double;
        doubleValue = value;
    }

    public void ClearData()
    {
        fieldType = -1;
        fieldName = stringValue = null;
        uintValue = 0;
        ulongValue = 0;
        intValue = 0;
        longValue = 0;
        floatValue = 0;
        doubleValue = 0;
    }
}
