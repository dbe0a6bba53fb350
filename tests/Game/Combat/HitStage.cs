using System.Numerics;
using System.Text;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using static Vorn.Game.Tests.MotionContent;

namespace Vorn.Game.Tests;

/// <summary>A player and a monster with bare models, with the hit simulation and the warnings running.</summary>
sealed class HitStage : IDisposable
{
    public const int EffectID = 100101;

    public HitStage()
    {
        Motion = new MotionStage(Content.Stage);
        Player = Motion.AddPlayer();
        Monster = Motion.AddMonster();
        AlarmManager.Instance.Init();
    }

    public ContentStage Content { get; } = new();

    public MotionStage Motion { get; }

    public Actor Player { get; }

    public Actor Monster { get; }

    /// <summary>Returns the row of an attack that hits once and makes its targets flinch once.</summary>
    public static SkillEffectEContCS Attack(ESkillRangeType shape, float minDis, float maxDis, float width = 0) => new()
    {
        id = EffectID,
        catchType = (uint)shape,
        minDis = minDis,
        maxDis = maxDis,
        width = width,
        targetCamp = 2,
        atkTimes = 1,
        hurtDT = "[]",
    };

    public void LoadEffects(params SkillEffectEContCS[] rows)
    {
        var table = new SkillEffectEContCS_Assemble();
        table.skillEffectEContCSList.AddRange(rows);
        Content.LoadTables(SkillTable.LoadData, table, new SkillSumEContCS_Assemble(), new AutoFightECont_Assemble());
    }

    /// <summary>Gives the monster a skill that warns, and strikes <see cref="EffectID"/> at the given time.</summary>
    public void TeachMonster(float strikeTime)
    {
        var strike = new SkillRangeVO { skillRangeVOID = EffectID, castTime = strikeTime };
        var motion = MotionContent.Motion("attack", 4, 2) with { needShowAlarm = true, rangevoList = [strike] };
        GiveModel(Monster, EntityWith(ECharactorStateECont.SkillState, Group(SkillID, 3, motion)));
    }

    /// <summary>Installs the warnings' material, and a main camera that looks down on the whole field.</summary>
    public void ShowWarnings()
    {
        var material = Encoding.UTF8.GetBytes("""{ "shader": "Transparent" }""");
        Content.Install("pkg/preres.bndl", ("assets/res/alarmmat.material.json", "material", material));
        ResourcesHelper.PreLoad(static () => { });
        var camera = Content.Stage.App.World.Create("camera").Add<Camera>();
        camera.Tag = Camera.MainTag;
        camera.Transform.Position = new(0, 80, 0);
        camera.Transform.Euler = new Vector3(90, 0, 0);
    }

    /// <summary>Returns the warnings of the last frame.</summary>
    public RecordedDraw[] Warnings() => [.. Content.Graphics.Draws.Where(static draw => draw.Mesh != null)];

    public void Step(float seconds = MotionStage.Frame)
    {
        for (var frames = MathF.Round(seconds / MotionStage.Frame); frames > 0; frames--)
        {
            SimulateCatchManager.Instance.Update();
            AlarmManager.Instance.Update();
            Motion.Step();
        }
    }

    public void Dispose() => Motion.Dispose();
}
