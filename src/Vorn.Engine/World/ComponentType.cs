/*
 * Reflects over a component class once, on the first Of call for it, and keeps the answers in a
 * shared cache, so that later hook and order lookups are plain array and field reads.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Vorn.Engine;

/// <summary>Cached reflection data of a component class: its overridden hooks, frame order and saved members.</summary>
sealed class ComponentType
{
    static readonly ConcurrentDictionary<Type, ComponentType> Cache = new();

    readonly bool[] hooks = new bool[(int)Hook.AllHooks];
    readonly int updateOrder, lateOrder;
    readonly Lazy<SavedMember[]> saved;

    ComponentType(Type type)
    {
        for (var hook = 0; hook < hooks.Length; hook++)
        {
            // GetMethod also finds inherited methods, so the declaring type tells an override from
            // the base version. A hook value with no matching method, as a marker may be, stays
            // false.
            var method = type.GetMethod($"On{(Hook)hook}", BindingFlags.Instance | BindingFlags.NonPublic);
            hooks[hook] = method != null && method.DeclaringType != typeof(Component);
        }
        var order = type.GetCustomAttribute<FrameOrderAttribute>();
        updateOrder = order?.Update ?? 0;
        lateOrder = order?.Late ?? 0;
        // Deferred until Saved is first read, so types that are never copied or loaded skip the
        // member scan.
        saved = new Lazy<SavedMember[]>(() => SavedMember.Of(type));
    }

    public static ComponentType Of(Type type) => Cache.GetOrAdd(type, static t => new ComponentType(t));

    public SavedMember[] Saved => saved.Value;

    public bool Has(Hook hook) => hooks[(int)hook];

    public int OrderOf(Hook hook) => hook switch
    {
        Hook.Update => updateOrder,
        Hook.LateUpdate => lateOrder,
        _ => 0,
    };
}
