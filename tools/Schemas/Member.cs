namespace Vorn.Schemas;

/// <summary>The C# snippets that declare, read, write and reset one message field.</summary>
/// <param name="Name">The schema name. The backing field is this name with a leading underscore.</param>
/// <param name="Tag">The wire tag: field number and wire type.</param>
/// <param name="Type">The C# type, or the element type for a list.</param>
abstract record Member(string Name, int Tag, string Type)
{
    protected string Property => Name == "using" ? "@using" : Name;

    public abstract string Declaration { get; }
    public virtual string Match => $"if (tag == {Tag})";
    public abstract string Read { get; }
    public virtual string Write => $"writer.Write({Tag}, _{Name});";
    public virtual string Reset => $"_{Name} = null;";

    /// <summary>Emits an optional field's presence members: XSpecified, ShouldSerializeX and ResetX.</summary>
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

    public override string Read => $"offset = reader.{Reader}(offset, out _{Name}, out tag);";
    public override string Reset => $"_{Name} = 0;";
}

/// <summary>While the field is absent its backing field holds the default, so the getter needs no branch.</summary>
/// <param name="Bit">The index of the field's presence bit in the message.</param>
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

/// <summary>A required string or byte array. Null means absent; there is no presence bit.</summary>
record RequiredReference(string Name, int Tag, string Type, string Reader) : Member(Name, Tag, Type)
{
    public override string Declaration =>
        $$"""
        {{Type}}? _{{Name}};
        public {{Type}}? {{Property}} { get => _{{Name}}; set => _{{Name}} = value; }
        """;

    public override string Read => $"offset = reader.{Reader}(offset, out _{Name}, out tag);";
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

/// <summary>Bytes have no default value, so setting XSpecified to true does nothing.</summary>
record OptionalBytes(string Name, int Tag) : RequiredReference(Name, Tag, "byte[]", "ReadBytes")
{
    public override string Declaration => $"{base.Declaration}\n{Presence($"_{Name} != null", "{ }", Reset)}";
}

record Record(string Name, int Tag, string Type) : RequiredReference(Name, Tag, Type, "")
{
    public override string Read => $"offset = reader.ReadRecord(offset, ref _{Name}, {Type}.Type, out tag);";
    public override string Reset => $"if (_{Name} != null) {{ pool.Return(_{Name}, {Type}.Type); _{Name} = null; }}";
}

/// <param name="Element">The name of the reader method for one element.</param>
record List(string Name, int Tag, string Type, string Element) : Member(Name, Tag, Type)
{
    public override string Declaration =>
        $$"""
        readonly List<{{Type}}> _{{Name}} = [];
        public List<{{Type}}> {{Property}} => _{{Name}};
        """;

    public override string Match => $"while (tag == {Tag})";
    public override string Read => $"offset = reader.{Element}(offset, out var element, out tag); _{Name}.Add(element!);";
    public override string Write => $"for (int i = _{Name}.Count - 1; i >= 0; i--) writer.Write({Tag}, _{Name}[i]);";
    public override string Reset => $"_{Name}.Clear();";
}

record NumberList(string Name, int Tag, string Type) : List(Name, Tag, Type, "")
{
    public override string Match => $"while (tag is {Tag} or {Tag | 2})";
    public override string Read => $"offset = reader.ReadNumbers(offset, _{Name}, ref tag);";
}

record RecordList(string Name, int Tag, string Type) : List(Name, Tag, Type, "")
{
    public override string Read => $"offset = reader.ReadRecord(offset, _{Name}, {Type}.Type, out tag);";
    public override string Reset => $"Return(_{Name}, {Type}.Type, pool);";
}
