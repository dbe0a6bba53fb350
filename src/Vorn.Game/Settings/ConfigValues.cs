namespace Vorn.Core;

/// <summary>The storage behind <see cref="Config"/>, with the initial values.</summary>
sealed class ConfigValues
{
    // Garbage collection.
    /// <summary>Milliseconds between collections; 0 or less disables them.</summary>
    public float maxGCTime = 600_000;
    /// <summary>Milliseconds.</summary>
    public float lowMemoryGCTime = 60_000;
    /// <summary>MB. Collection is skipped while at least this much is free. Negative always collects.</summary>
    public float minGCMemory = 100;
    /// <summary>MB. At this usage, collection runs regardless of free memory.</summary>
    public float maxUseGCMemory = 1200;

    // Versions and loading.
    public string version = "";
    public string versionSecondLine = "";
    public string packageVersion = "";
    public string targetVersion = "";
    public int pkgVersionCode = 72;
    /// <summary>The version of the host's download service.</summary>
    public string lbVersionCode = "0";
    public string optionalPath = "optional";
    public string hot = "hot";
    /// <summary>The list of optional files has been analysed.</summary>
    public bool bOpAnalyse;
    /// <summary>The download of optional files has started.</summary>
    public bool bOpDown;
    /// <summary>Seconds; 0 or less disables the timeout.</summary>
    public int LoadingTimeoutTime;
    /// <summary>Load jobs per frame.</summary>
    public int countInLoading = 240;
    public int countInRunning = 8;
    public int countInDownloadRes = 20;
    public int lowPriorityCountAtOnce = 3;
    /// <summary>Seconds.</summary>
    public float resProfilesDestroyWaitTime = 60;
    /// <summary>Seconds.</summary>
    public float resProfilesDestroyCheckTime = 30;
    /// <summary>Milliseconds.</summary>
    public short transferSceneTime = 1000;
    public int defaultLODLevel = 4;
    public int httpThreadNum = 3;
    /// <summary>MB.</summary>
    public int NeedDeviceMemory = 800;

    // Screen, in pixels.
    public bool hasBanner;
    /// <summary>The height covered by a camera notch.</summary>
    public int bannerHeight;
    /// <summary>The notch height as a fraction of the screen height.</summary>
    public float offsetPercent = 0.05f;
    public int bottomHeight;

    // Actors, movement and combat, in metres and seconds.
    public float createActorDis = 18;
    public float outSideMulti = 1.2f;
    public float createActorDT = 0.06f;
    public float destroyActorDT = 1.1f;
    public int maxUpdateActorPerFrame = 20;
    public int maxUpdateActorModelFrame = 3;
    public int maxEntityCount = 50;
    public float playerAutoFindTargetDis = 10;
    public float playerAIUpdateDT = 0.2f;
    public float tabLockTime = 1;
    public float aiFightChangeTarget = 1;
    public float toFindTime = 5;
    public float delayFindItemTime = 0.5f;
    public int rushGroupID = 2;
    public float RushDisParam = 1;
    public float RushStartDis = 7;
    public float flyRiderMountID = 119;
    public float riderHeight = 1.3f;
    public float flyRiderHeight = 2.8f;
    public float navClampDis = 1.1f;
    public short specialTitleId = 10012;

    // Cameras, maps and UI.
    public float defaultCamDisMulti = 1;
    public float smallMapSize = 8;
    public float bigMapSize = 50;
    public float bigMapOffsetScale = 1.4f;
    public int guideBlack = 90;
    public int guideTriggerLevel = 1;
    public string guideFXName = "fx_ui_guideselect";
    public int maxQueueTextLength = 12;
    public bool isReplaceBlank;
    public float rawImageMaxSize = 2048;
    public int maxSceneNodePerFrame = 16;
    public int maxSceneGOLevelPerFrame = 2;
    public int maxShowSceneRequestPerFrame = 8;

    // Connection and debugging.
    public int maxProtoID = 8192;
    public int maxProtoToDealPerFrame = 5;
    public float requestLastTime = 10;
    /// <summary>Non-zero if the server allows this player to use the debug overlay.</summary>
    public int GmEnable;

    // Computed on first use.
    public float? ActorInPoolClearTime;
    public float? GoInSceneClearTime;
    public readonly float[] AttackSpeedRange = new float[2];
    public float AttackSpeedPower;
}
