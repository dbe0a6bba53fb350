namespace System.Runtime.CompilerServices;

/// <summary>The compiler asks for it where records are used.</summary>
static class IsExternalInit;
