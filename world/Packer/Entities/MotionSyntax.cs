/*
 * Reads a clip line and the event lines below it into one MotionInGroup, which the methods fill
 * through a shared field. Read must set the clip's data and the key frame before it turns to the
 * events, because ReadTime limits times to the clip's length and ReadStrike compares with the key
 * frame. An instance therefore serves a single motion. ReadEvent checks that no words are left
 * over after an event, so the readers need not do so.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A motion's position in its group. The index is also the motion's id.</summary>
readonly record struct MotionSlot(int GroupId, int Index, bool IsLast, Levels Levels);

/// <summary>Reads one motion: its clip, and the strikes, effects, sounds and shakes below it.</summary>
sealed class MotionSyntax(EntityContent content, SkeletonOutline skeleton, MotionSlot slot)
{
    // Default durations in seconds. The sound's is the sound manager's own limit, so that it plays to its end.
    const float EffectTime = 1.5f, SoundTime = 10, ShakeTime = 0.3f;
    const float ShakeSwingsPerSecond = 24;

    MotionInGroup motion = new() { motionID = slot.Index };

    /// <param name="words">Positioned at the name of the clip.</param>
    public MotionInGroup Read(Statement statement, WordReader words)
    {
        var (clip, length) = skeleton.ReadClip(words);
        motion.currentMotionData = new BaseMotionData
        {
            aniName = clip,
            aniTime = length,
            beforeLevel = slot.Levels.Before,
            afterLevel = slot.Levels.After,
        };
        // Without "key", the key frame is the end of the motion, so strikes may come at any time
        // before that end.
        motion.currentMotionData.keyFrameTime = words.Accept("key") ? ReadTime(words) : length;
        words.ExpectEnd();
        foreach (var child in statement.Children) ReadEvent(child);
        return motion;
    }

    void ReadEvent(Statement statement)
    {
        var words = statement.Arguments();
        switch (statement.Keyword)
        {
            // The lists are created by their first event and stay null without one, so code that
            // reads them must allow for null.
            case "strike": (motion.rangevoList ??= []).Add(ReadStrike(words)); break;
            case "combo": (motion.logicPair ??= []).Add(ReadCombo(words)); break;
            case "effect": (motion.artEffectVOList ??= []).Add(ReadEffect(words)); break;
            case "impact": (motion.artEffectVOList ??= []).Add(ReadImpact(words)); break;
            case "sound": (motion.audioVOList ??= []).Add(ReadSound(words)); break;
            // The list is created before ReadShake runs, which relies on it to number the shake.
            case "shake": (motion.camShakeVOList ??= []).Add(ReadShake(words)); break;
            default: throw statement.UnknownKeyword();
        }
        words.ExpectEnd();
    }

    SkillRangeVO ReadStrike(WordReader words)
    {
        var strike = new SkillRangeVO { skillRangeVOID = content.ReadSkillEffect(words), castTime = ReadStart(words) };
        // The key frame itself is too late: with "key 0.5", a strike at 0.5 throws and one at 0.49
        // passes.
        if (strike.castTime >= motion.currentMotionData.keyFrameTime)
        {
            throw words.Error("A strike must come before the key frame, from which on the motion can be interrupted.");
        }
        // One strike with "warn" marks the whole motion. Unlike a short-circuiting or, this
        // operator also consumes the word when the mark is set already; otherwise ReadEvent would
        // find it left over.
        motion.needShowAlarm |= words.Accept("warn");
        return strike;
    }

    MotionLogicPair ReadCombo(WordReader words)
    {
        if (slot.IsLast) throw words.Error("There is no next motion to chain to.");
        var (before, after) = (words.Number(), words.Number());
        // The source gives the time before and then the time after, but the parameter stores them
        // the other way round. The target is the next motion of the same group, as a motion's id
        // is its index: motion 0 leads to 1.
        return new MotionLogicPair
        {
            condition = new MotionCondition { conditionType = EMotionConditionType.Normal, parm = [after, before] },
            cause = new MotionCause
            {
                toPlayGroupID = slot.GroupId,
                toPlaySkillID = slot.Index + 1,
                motionCauseTime = EMotionCauseTime.AfterKeyTime,
            },
        };
    }

    /// <summary>
    /// Initializers run in the order written, which fixes the order of the optional words: at,
    /// endless or for, on, offset, stop. Moving a line changes the syntax.
    /// </summary>
    BindArtEffectVO ReadEffect(WordReader words) => new()
    {
        effectName = content.ReadEffect(words),
        castTime = ReadStart(words),
        lastTime = words.Accept("endless") ? BindArtEffectVO.Endless : ReadDuration(words, EffectTime),
        parentBoneName = words.Accept("on") ? skeleton.ReadBone(words) : "",
        offsetPos = words.Accept("offset") ? words.Vector3() : default,
        destoryWhenSkillFinish = words.Accept("stop"),
    };

    /// <summary>
    /// Takes no start time or bone, so "at" or "on" is rejected as a leftover word.
    /// </summary>
    BindArtEffectVO ReadImpact(WordReader words) => new()
    {
        isFXForTarget = true,
        effectName = content.ReadEffect(words),
        lastTime = ReadDuration(words, EffectTime),
        parentBoneName = BindArtEffectVO.DefaultBone,
    };

    BindAudioVO ReadSound(WordReader words) => new()
    {
        soundName = content.ReadSound(words),
        castTime = ReadStart(words),
        lastTime = ReadDuration(words, SoundTime),
    };

    CamShakeVO ReadShake(WordReader words)
    {
        var (amplitude, start, duration) = (words.Number(), ReadStart(words), ReadDuration(words, ShakeTime));
        // At least two, since the fading below divides by one less. For amplitude 0.1 over 0.3 s
        // there are 7 swings: the first key, at 0.043 s, is -0.1, the second is about 0.083, and
        // the last, at 0.3 s, is 0. A default key at time 0 starts the curve at rest.
        var swings = Math.Max(2, (int)(duration * ShakeSwingsPerSecond));
        // Starts with a jolt downwards, then swings to alternate sides and dies away.
        var keys = Enumerable.Range(1, swings).Select(i =>
            new Keyframe(duration * i / swings, (i % 2 == 0 ? amplitude : -amplitude) * (swings - i) / (swings - 1)));
        return new CamShakeVO
        {
            id = motion.camShakeVOList!.Count,
            delayTime = start,
            yCurve = new AnimationCurve(keys.Prepend(default)),
            localByCamera = true,
        };
    }

    float ReadStart(WordReader words) => words.Accept("at") ? ReadTime(words) : 0;

    float ReadTime(WordReader words)
    {
        var (time, data) = (words.Number(), motion.currentMotionData);
        return time >= 0 && time <= data.aniTime ? time : throw words.Error($"'{data.aniName}' lasts {data.aniTime:0.###} s.");
    }

    /// <summary>
    /// Unlike a start, a duration is not limited by the motion's length.
    /// </summary>
    static float ReadDuration(WordReader words, float fallback) => words.Accept("for") ? words.Positive() : fallback;
}
