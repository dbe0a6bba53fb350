using System.Numerics;
using CusProtobuf;
using Vorn.UI;

// What the tables of skills, effects and tutorial call of other subsystems, until it is built. An extension gives way to the
// member of the same name as soon as its class has one.
namespace Vorn.Core;

static class TableStandIns
{
    extension(EffectManager)
    {
        public static Vector2 GetAnchorPos(uint anchorType) => Vector2.Zero;
    }

    public static void AnalyseAllAICanUseSkills(this SkillsOnPlayerManager skills) { }

    public static void InitInfo(this GuideLogicManager tutorial, List<GuideECont> econtList) { }
}
