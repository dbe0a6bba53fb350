using CusProtobuf;

namespace Vorn.Server;

/// <summary>Fights between characters: the fighting mode, and the lists that let the attacked side strike back.</summary>
sealed class Pvp
{
    public Pvp(Routes routes, Travel travel, Damage damage)
    {
        routes.On<SetPkModeReq>(SetMode);
        travel.Started += Forget;
        damage.Dealt += static (attacker, target, _) =>
        {
            if (attacker is Character first && target is Character second) Record(first, second);
        };
    }

    static void SetMode(Player player, SetPkModeReq message)
    {
        if (player.Visit?.Character is not { } character) return;
        var isValid = Enum.IsDefined((FightMode)message.pkMode);
        if (isValid) character.Mode = (FightMode)message.pkMode;
        // The client adopts the response's mode even after an error.
        player.Send(new SetPkModeRsp { pkMode = (int)character.Mode, errCode = ErrorCodes.RefusedUnless(isValid) });
    }

    /// <summary>A client keeps its lists across maps and roles until it receives new ones.</summary>
    static void Forget(PlayerCharacter character)
    {
        character.Victims.Clear();
        character.Aggressors.Clear();
        character.Player.Outbox.Post(new AtkMaliceListPush());
        character.Player.Outbox.Post(new DefMaliceListPush());
    }

    static void Record(Character attacker, Character target)
    {
        // Striking back is not an aggression.
        if (attacker.Aggressors.Contains(target)) return;
        if (attacker.Victims.Add(target, LanguageOf(attacker)) is { } victim)
            attacker.Client?.Post(new AddAtkMaliceRsp { data = victim });
        if (target.Aggressors.Add(attacker, LanguageOf(target)) is { } aggressor)
            target.Client?.Post(new AddDefMaliceRsp { data = aggressor });
    }

    static Language LanguageOf(Character character) => (character as PlayerCharacter)?.Player.Language ?? Language.English;
}
