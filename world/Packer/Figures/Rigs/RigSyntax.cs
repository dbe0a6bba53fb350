/*
 * Builds a rig by running the statements in order, then gives bones without a length a span. Order
 * matters: parents, limb ends and the skirt's waist are looked up among the bones added so far,
 * and a bone's place in the list is its index in skins. Bones and limbs on one side also add their
 * mirrored twins.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Reads a ".skeleton" source. The syntax is described in world/Content/actor/README.md.</summary>
static class RigSyntax
{
    public static Rig Read(Source source)
    {
        var rig = new Rig(source);
        foreach (var statement in Statement.Parse(source))
        {
            var words = statement.Arguments();
            switch (statement.Keyword)
            {
                case "bone": ReadBone(rig, words); break;
                case "arm" or "leg": ReadLimb(rig, words, isLeg: statement.Keyword == "leg"); break;
                case "skirt": rig.Skirt = Skirt.Read(rig, words); break;
                case "shadow": rig.ShadowRadius = words.Vector2(); break;
                default: throw statement.UnknownKeyword();
            }
            words.ExpectEnd();
        }
        if (rig.Bones.Count == 0) throw new SourceException("A skeleton needs a bone.");
        // This has to wait until all bones are known, because a span can depend on a child
        // declared later.
        FillInSpans(rig);
        return rig;
    }

    static void ReadBone(Rig rig, WordReader words)
    {
        var name = words.Word();
        if (rig.Find(name) != null) throw words.Error($"There already is a bone '{name}'.");
        // The first bone is the root and is written without a parent; later ones name the parent
        // before the position.
        var bone = new Bone(name, rig.Bones.Count == 0 ? -1 : rig.ReadBone(words), words.Vector3());
        var (hasTwin, twinObject) = (name.EndsWith('R'), Rig.MirrorName(name));
        while (!words.AtEnd)
        {
            var option = words.Word();
            bone = option switch
            {
                "as" => bone with { ObjectName = words.Word() },
                "tip" => bone with { Span = words.Vector3() - bone.Position },
                "lag" => bone with { Lag = words.Number() },
                "hang" => bone with { Hang = words.Number() },
                "wind" => bone with { WindResponse = words.Number() },
                "swing" => bone with { MaxSwing = words.Number() },
                _ => throw words.UnknownOption(),
            };
            // For a bone with a twin, "as" takes two words: its own object name, then the twin's.
            if (option == "as" && hasTwin) twinObject = words.Word();
        }
        rig.Bones.Add(bone);
        if (!hasTwin) return;
        // The twin keeps the swing settings and hangs from the parent's twin, which was added
        // along with the parent. A parent in the middle is its own twin and carries both.
        rig.Bones.Add(bone with
        {
            Name = Rig.MirrorName(name),
            ObjectName = twinObject,
            Parent = bone.Parent < 0 ? throw words.Error("The root can't have a twin.") : rig.Twin(bone.Parent),
            Position = Mirror.Of(bone.Position),
            Span = Mirror.Of(bone.Span),
        });
    }

    static void ReadLimb(Rig rig, WordReader words, bool isLeg)
    {
        var end = rig.ReadBone(words);
        var lower = rig.Bones[end].Parent;
        // The first test also covers -1, so the second can't index outside the list. With root 0,
        // thigh 1, shin 2 and foot 3, the foot passes; if the thigh were the root, it would fail.
        if (lower <= 0 || rig.Bones[lower].Parent <= 0) throw words.Error("A limb needs two bones between its end and the root.");
        var limb = new Limb(rig.Bones[lower].Parent, lower, end, words.Vector3().Normalized(), isLeg);
        rig.Limbs.Add(limb);
        if (rig.Twin(end) == end) return;
        rig.Limbs.Add(new Limb(rig.Twin(limb.Upper), rig.Twin(lower), rig.Twin(end), Mirror.Of(limb.Bend), isLeg));
    }

    /// <summary>A bone without a "tip" ends at its first child, or else continues its parent.</summary>
    static void FillInSpans(Rig rig)
    {
        for (var i = 0; i < rig.Bones.Count; i++)
        {
            if (rig.Bones[i].Span.LengthSquared() > 0) continue;
            var child = rig.Bones.FindIndex(bone => bone.Parent == i);
            // A bone at height 1 whose first child is at 1.4 spans 0.4 upwards. A childless bone
            // repeats its offset from its parent. If that comes to zero, the span points up by 1,
            // so none stays without a direction.
            var span = rig.Offset(child >= 0 ? child : i);
            rig.Bones[i] = rig.Bones[i] with { Span = span.LengthSquared() > 0 ? span : Vector3.UnitY };
        }
    }
}
