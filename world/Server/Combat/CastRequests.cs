/*
 * Answers cast messages from players and keeps their clients' skill lists and cooldowns current.
 * The constructor hooks the handlers to the route and the travel events, and they do all the work
 * from then on. A cast passes from the skill lookup through the timing rules in Casting to the
 * position check in Movement, and only then starts. The cooldown is sent last, so it includes what
 * the cast has just set.
 */
using CusProtobuf;

namespace Vorn.Server;

/// <summary>
/// Sends players their skills and handles their casts. A client plays its cast without waiting, so a refused cast only strikes
/// nothing; the client is sent the skill's cooldown.
/// </summary>
sealed class CastRequests
{
    const int ActiveSkills = 1;

    /// <summary>In seconds. Allows for casts that the network delays by different amounts.</summary>
    const double Tolerance = 0.2;

    /// <summary>
    /// Keyed by the value of the character's Morph look.
    /// </summary>
    readonly IReadOnlyDictionary<int, Skill[]> morphSkills;
    readonly Casting casting;
    readonly Movement movement;
    readonly Action<string> log;

    public CastRequests(Routes routes, Travel travel, WorldFile world, Casting casting, Movement movement, Action<string> log)
    {
        morphSkills = world.MorphSkills;
        this.casting = casting;
        this.movement = movement;
        this.log = log;
        routes.On<CastSkillReq>(Cast);
        travel.Sending += SendSkills;
        travel.Started += SendCooldowns;
    }

    static void SendSkills(PlayerCharacter character)
    {
        var list = new GetSkillListRsp { skillType = ActiveSkills };
        list.skillIds.AddRange(character.Kind.Skills.Select(static (skill, slot) =>
            new SkillBlock { index = (uint)slot, skillId = skill.Row.id, level = 1 }));
        character.Player.Send(new GetAllSkillListRsp { list = { list } });
    }

    static void SendCooldowns(PlayerCharacter character)
    {
        foreach (var skill in character.Kind.Skills)
            if (character.Skills.ReadyTime(skill) > character.Map.Now) SendCooldown(character, skill);
    }

    static void SendCooldown(PlayerCharacter character, Skill skill)
    {
        var list = character.Player.Outbox.Batch<SkillCdRsp>().cdList;
        // Keeps one entry per skill in the batch, with the latest time.
        list.RemoveAll(entry => entry.skillId == skill.Id);
        list.Add(new PSkillCd { skillId = skill.Id, cdTime = character.Map.ToServerTime(character.Skills.ReadyTime(skill)) });
    }

    void Cast(Player player, CastSkillReq message)
    {
        if (player.Visit is not { IsRunning: true, Character: var character } visit) return;
        // A morph with an entry replaces the whole skill list; any other value falls back to the
        // character's kind.
        var skills = morphSkills.GetValueOrDefault(character.Look[LookProperty.Morph]) ?? character.Kind.Skills;
        if (Array.Find(skills, known => known.Id == message.skillId) is not { } skill)
        {
            log($"Role {player.Role.Id} doesn't know skill {message.skillId}.");
            return;
        }
        // A skill ready at 10.0 is accepted from about 9.8. Start has effects, so it must come
        // second.
        var isAccepted = Casting.CanStart(character, skill, message.motionId, Tolerance) && Start(visit, skill, message);
        // A refusal is answered even for a skill without a cooldown.
        if (!isAccepted || skill.Row.cd > 0) SendCooldown(character, skill);
    }

    bool Start(Visit visit, Skill skill, CastSkillReq message)
    {
        var (character, reported) = (visit.Character, message.pos.ToVector());
        // A skill without a motion doesn't end a walk, so its position doesn't matter.
        if ((skill.Motions.Length == 0 ? character.Position : movement.Check(visit, reported, reported)) is not { } origin)
            return false;
        casting.Start(character, skill, message.motionId, origin, message.dir.ToVector(), message.targetId, message.timestamp);
        // Comes after the cast has started, to pass on the destination that the character has by
        // then.
        if (skill.DashSpeed > 0) visit.Moves.ExpectDash(character.Destination, skill.DashSpeed);
        return true;
    }
}
