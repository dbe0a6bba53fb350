namespace Vorn.Core;

/// <summary>What stands behind <see cref="Config"/>, as it is at the start of a run.</summary>
sealed class ConfigValues
{
    // Memory collection.
    /// <summary>Milliseconds between two collections; 0 and less: none.</summary>
    public float maxGCTime = 600_000;
    /// <summary>Milliseconds.</summary>
    public float lowMemoryGCTime = 60_000;
    /// <summary>MB; with more free memory nothing is collected. Negative: every time.</summary>
    public float minGCMemory = 100;
    /// <summary>MB; with that much in use it is collected, however much is free.</summary>
    public float maxUseGCMemory = 1200;

    // Versions and loading.
    public string version = "";
    public string versionSecondLine = "";
    public string packageVersion = "";
    public string targetVersion = "";
    public int pkgVersionCode = 72;
    /// <summary>Of the host's own download service.</summary>
    public string lbVersionCode = "0";
    public string optionalPath = "optional";
    public string hot = "hot";
    /// <summary>The list of optional files has been compared.</summary>
    public bool bOpAnalyse;
    /// <summary>Their download has begun.</summary>
    public bool bOpDown;
    /// <summary>Seconds; 0 and less: never.</summary>
    public int LoadingTimeoutTime;
    /// <summary>Load jobs a frame.</summary>
    public int countInLoading = 240;
    public int countInRunning = 8;
    public int countInDownloadRes = 20;
    public int lowPriorityCountAtOnce = 3;
    /// <summary>Seconds.</summary>
    public float resProfilseDestroyWaitTime = 60;
    /// <summary>Seconds.</summary>
    public float resProfilseDestoryCheckTime = 30;
    /// <summary>Milliseconds.</summary>
    public short transferSceneTime = 1000;
    public int defaltLODLevel = 4;
    public int httpThreadNum = 3;
    /// <summary>MB.</summary>
    public int NeedDeviceMemery = 800;

    // Screen, in pixels.
    public bool hasBanner;
    /// <summary>Covered by a camera notch.</summary>
    public int bannerHeight;
    /// <summary>The same as a share of the height.</summary>
    public float offsetPercent = 0.05f;
    public int bottomHeight;

    // Actors, movement and fights: metres and seconds.
    public float createActorDis = 18;
    public float outSideMulti = 1.2f;
    public float createActorDT = 0.06f;
    public float destroyActorDT = 1.1f;
    public int maxUpdateActorPerFrame = 20;
    public int maxUpdateActorModelFrame = 3;
    public int maxEntityCount = 50;
    public float playerAutoFindTargetDis = 10;
    public float playerAIUdpateDT = 0.2f;
    public float tabLockTime = 1;
    public float aiFightChangeTarget = 1;
    public float toFindTime = 5;
    public float delayFindItemTime = 0.5f;
    public int rushGroupID = 2;
    public float RushDisParm = 1;
    public float RushStartDis = 7;
    public float flyRiderMountID = 119;
    public float riderHeight = 1.3f;
    public float flyRiderHeight = 2.8f;
    public float navClampDis = 1.1f;
    public short specialTitleId = 10012;

    // Cameras, maps and interface.
    public float defaultCamDisMulti = 1;
    public float smallMapSize = 8;
    public float bigMapSize = 50;
    public float bigMapOffectScale = 1.4f;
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
    /// <summary>Not 0: the server lets this player see the debug overlay.</summary>
    public int GmEnable;

    // Worked out when they are first asked for.
    public float? ActorInPoolClearTime;
    public float? GoInSceneClearTime;
    public readonly float[] AttackSpeedRange = new float[2];
    public float AttackSpeedPower;
}
