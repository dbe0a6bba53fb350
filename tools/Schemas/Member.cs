namespace Vorn.Schemas;

/// <summary>The C# of one member: how it is declared, read, written and reset.</summary>
/// <param name="Name">As in the schema; the field behind the property has an underscore before it.</param>
/// <param name="Tag">Field number and wire form, as they travel.</param>
/// <param name="Type">The C# type; of a list, that of an element.</param>
abstract record Member(string Name, int Tag, string Type)
{
    protected string Property => Name == "using" ? "@using" : Name;

    public abstract string Declaration { get; }
    public virtual string Match => $"if (tag == {Tag})";
    public abstract string Read { get; }
    public virtual string Write => $"writer.Write({Tag}, _{Name});";
    public virtual string Reset => $"_{Name} = null;";

    /// <summary>What an optional member has beside its property.</summary>
    protected string Presence(string isPresent, string makePresent, string makeAbsent) =>
        $$"""
        public bool {{Name}}Specified { get => {{isPresent}}; set { if (!value) Reset{{Name}}(); else {{makePresent}} } }
        public bool ShouldSerialize{{Name}}() => {{isPresent}};
        public void Reset{{Name}}() { {{makeAbsent}} }
        """;
}

record RequiredNumber(string Name, int Tag, string Type, string Reader) : Member(Name, Tag, Type)
{
    public override string Declaration =>
        $$"""
        {{Type}} _{{Name}};
        public {{Type}} {{Property}} { get => _{{Name}}; set => _{{Name}} = value; }
        """;

    public override string Read => $"at = reader.{Reader}(at, out _{Name}, out tag);";
    public override string Reset => $"_{Name} = 0;";
}

/// <summary>While it is absent its field holds the default, so that reading the property needs no test.</summary>
/// <param name="Bit">The place of its flag among the presence bits of the message.</param>
record OptionalNumber(string Name, int Tag, string Type, string Reader, string Default, int Bit)
    : RequiredNumber(Name, Tag, Type, Reader)
{
    string Flags => $"_present{Bit / 32}";
    string Flag => $"0x{1u << (Bit % 32):X}u";

    public override string Declaration =>
        $$"""
        {{Type}} _{{Name}}{{(Default == "0" ? "" : $" = {Default}")}};
        public {{Type}} {{Property}} { get => _{{Name}}; set { _{{Name}} = value; {{Flags}} |= {{Flag}}; } }
        {{Presence($"({Flags} & {Flag}) != 0", $"{Flags} |= {Flag};", $"{Reset} {Flags} &= ~{Flag};")}}
        """;

    public override string Read => $"{base.Read} present{Bit / 32} |= {Flag};";
    public override string Write => $"if (({Flags} & {Flag}) != 0) {base.Write}";
    public override string Reset => $"_{Name} = {Default};";
}

/// <summary>A required text or byte array: null is all that tells its absence.</summary>
record RequiredReference(string Name, int Tag, string Type, string Reader) : Member(Name, Tag, Type)
{
    public override string Declaration =>
        $$"""
        {{Type}}? _{{Name}};
        public {{Type}}? {{Property}} { get => _{{Name}}; set => _{{Name}} = value; }
        """;

    public override string Read => $"at = reader.{Reader}(at, out _{Name}, out tag);";
}

record OptionalText(string Name, int Tag, string Default) : RequiredReference(Name, Tag, "string", "ReadString")
{
    public override string Declaration =>
        $$"""
        string? _{{Name}};
        [AllowNull] public string {{Property}} { get => _{{Name}} ?? {{Default}}; set => _{{Name}} = value; }
        {{Presence($"_{Name} != null", $"_{Name} ??= {Default};", Reset)}}
        """;
}

/// <summary>It has no default that could make it present.</summary>
record OptionalBytes(string Name, int Tag) : RequiredReference(Name, Tag, "byte[]", "ReadBytes")
{
    public override string Declaration => $"{base.Declaration}\n{Presence($"_{Name} != null", "{ }", Reset)}";
}

record Record(string Name, int Tag, string Type) : RequiredReference(Name, Tag, Type, "")
{
    public override string Read => $"at = reader.ReadRecord(at, ref _{Name}, {Type}.Type, out tag);";
    public override string Reset => $"if (_{Name} != null) {{ pool.Return(_{Name}, {Type}.Type); _{Name} = null; }}";
}

/// <param name="Element">Reads one element of a text or record list.</param>
record List(string Name, int Tag, string Type, string Element) : Member(Name, Tag, Type)
{
    public override string Declaration =>
        $$"""
        readonly List<{{Type}}> _{{Name}} = [];
        public List<{{Type}}> {{Property}} => _{{Name}};
        """;

    public override string Match => $"while (tag == {Tag})";
    public override string Read => $"at = reader.{Element}(at, out var element, out tag); _{Name}.Add(element!);";
    public override string Write => $"for (int i = _{Name}.Count - 1; i >= 0; i--) writer.Write({Tag}, _{Name}[i]);";
    public override string Reset => $"_{Name}.Clear();";
}

record NumberList(string Name, int Tag, string Type) : List(Name, Tag, Type, "")
{
    public override string Match => $"while (tag is {Tag} or {Tag | 2})";
    public override string Read => $"at = reader.ReadNumbers(at, _{Name}, ref tag);";
}

record RecordList(string Name, int Tag, string Type) : List(Name, Tag, Type, "")
{
    public override string Read => $"at = reader.ReadRecord(at, _{Name}, {Type}.Type, out tag);";
    public override string Reset => $"Return(_{Name}, {Type}.Type, pool);";
}
