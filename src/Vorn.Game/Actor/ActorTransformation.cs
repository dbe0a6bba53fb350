using CusProtobuf;
using static Vorn.Core.TransformTask.ETransTaskState;

namespace Vorn.Core;

/// <summary>
/// Starts and ends the morph and the costume of one actor. Each change sets the state of a <see cref="TransformTask"/> and queues
/// a new model; the <see cref="ActorEntityFactory"/> chooses the model by those states. A morph covers a costume.
/// </summary>
sealed class ActorTransformation(Actor actor)
{
    EffectLease morphEffectGo;

    /// <summary>The setting describes only the local player's model.</summary>
    bool IsCostumeBuilt =>
        actor.IsUnderPlayControl ? GameSetting.GetCrossDessState() != 0 : actor.trankCrossDess?.state == TransFinish;

    public void MorphChange()
    {
        morphEffectGo.Stop();
        var morphID = Math.Max(actor.ActData.ChModel, 0);
        if (morphID == 0)
        {
            EndMorph();
        }
        else if (MorphTable.GetMorphConfigByID(morphID) is { } morph)
        {
            StartMorph(morph.entityID);
            PlayTransFXAndSound(morph);
        }
        else
        {
            CustomDebug.LogError($"[变身] 找不到配置. actor:{actor.GUID} morphID:{morphID}");
            return;
        }
        Announce(morphID);
    }

    public void StartMorph(uint targetEntityID)
    {
        // Also a costume that is still loading: with its target kept, it could not start again after the morph.
        Retarget(actor.trankCrossDess, 0, TryCrossDressBack);
        Retarget(actor.transTask ??= new TransformTask(), targetEntityID, TryTrans);
    }

    public void EndMorph()
    {
        Retarget(actor.transTask, 0, TryTransBack);
        if (actor.CrossDressId != 0) StartCostume();
        else EndCostume();
    }

    public void StartCostume()
    {
        if (actor.trankCrossDess?.state == TransFinish || actor.transTask?.state is TryTrans or TransFinish) return;
        var user = UserDataManager.Instance;
        var entityID = CrossDressTable.GetModelInfoByID(actor.CrossDressId, user.roleType, user.Sex);
        Retarget(actor.trankCrossDess ??= new TransformTask(), (uint)entityID, TryCrossDress);
    }

    /// <summary>A costume that is still loading is ended by its creater, once it is built.</summary>
    public void EndCostume()
    {
        if (IsCostumeBuilt) Retarget(actor.trankCrossDess, 0, TryCrossDressBack);
    }

    /// <summary>
    /// Drops a morph or costume whose model can't be built, unless another change has replaced it already. The actor gets back
    /// its own shape, or the costume that the morph covered.
    /// </summary>
    public void Abandon(uint entityID)
    {
        if (actor.transTask?.targetEntityID == entityID)
        {
            EndMorph();
            Announce(morphID: 0);
        }
        else if (actor.trankCrossDess?.targetEntityID == entityID)
        {
            Retarget(actor.trankCrossDess, 0, TryCrossDressBack);
        }
    }

    void Announce(int morphID)
    {
        if (actor.IsUnderPlayControl) NotificationManager.Instance.PostMessage(ENotificationInfo.MorphChangeModel, morphID);
    }

    void Retarget(TransformTask? task, uint entityID, TransformTask.ETransTaskState state)
    {
        if (task == null || !task.SetTargetID(entityID)) return;
        // Another player's change must not stop the local player.
        if (actor.IsUnderPlayControl) PlayerIToAController.Instance.ReleaseJoystrick(bCheckStop: false);
        task.state = state;
        if (state == TryCrossDress) ActorManager.Instance.DealCrossDress(actor);
        else ActorManager.Instance.DealTransform(actor);
    }

    void PlayTransFXAndSound(MorphECont morphConf)
    {
        if (morphConf.sound is { Length: > 0 } sound) AudioManager.Instance.PlaySound(sound, 0, actor.Pos, isLooping: false);
        if (SceneFxTable.GetSceneFxEContByID((int)morphConf.specialeffects) is not { name.Length: > 0 } effect) return;
        morphEffectGo =
            EffectManager.Instance.LeaseSkillEffect(effect.name, EffectManager.OwnLevel, 0, morphConf.specialeffectsTime);
        morphEffectGo.Object?.Transform.Position = actor.Pos;
    }
}
