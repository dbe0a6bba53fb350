namespace System.Runtime.CompilerServices;

/// <summary>Polyfill: records and init accessors need this type, which netstandard2.0 lacks.</summary>
static class IsExternalInit;
