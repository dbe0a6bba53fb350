/*
 * Declares the void callback types, from no arguments to seven, that the event bus and the logging
 * API take as handlers.
 */
namespace Vorn.Core;

public delegate void BaseDelegate();

/// <summary>
/// Contravariant for reference types: a BaseDelegate&lt;object&gt; fits where a
/// BaseDelegate&lt;string&gt; is expected, but not a BaseDelegate&lt;int&gt;.
/// </summary>
public delegate void BaseDelegate<in T1>(T1 a);

public delegate void BaseDelegate<in T1, in T2>(T1 a, T2 b);

public delegate void BaseDelegate<in T1, in T2, in T3>(T1 a, T2 b, T3 c);

public delegate void BaseDelegate<in T1, in T2, in T3, in T4>(T1 a, T2 b, T3 c, T4 d);

public delegate void BaseDelegate<in T1, in T2, in T3, in T4, in T5>(T1 a, T2 b, T3 c, T4 d, T5 e);

public delegate void BaseDelegate<in T1, in T2, in T3, in T4, in T5, in T6>(T1 a, T2 b, T3 c, T4 d, T5 e, T6 f);

public delegate void BaseDelegate<in T1, in T2, in T3, in T4, in T5, in T6, in T7>(T1 a, T2 b, T3 c, T4 d, T5 e, T6 f, T7 g);
