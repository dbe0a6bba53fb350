namespace Vorn.UI;

/// <summary>
/// Touch levels run from 1 to 166; lower levels get touches first. Each group of 20 levels forms one canvas "grade", and higher
/// grades are further back.
/// </summary>
public static class UISelectionDepth
{
    public const int DEPTH_MAX = 166;
    public const int DEPTH_SCREEN_TO_SCENE_RAY = 165;
    public const int DEPTH_MAIN_VIEW = 160;
    public const int GRADE_INTERVAL = 20;
    public const int GRADE_COUNT = 7;

    /// <summary>Returns 0 to 7, or -1 for a level outside all canvas grades.</summary>
    public static int GetCanvasGrade(int order) =>
        order is >= 1 and <= DEPTH_MAIN_VIEW ? ((order + GRADE_INTERVAL - 1) / GRADE_INTERVAL) - 1 : -1;

    /// <summary>Returns the last level of a grade.</summary>
    public static int GetCanvasOrder(int canvasDepth) =>
        Math.Min((GRADE_INTERVAL * canvasDepth) + GRADE_INTERVAL, DEPTH_MAIN_VIEW);

    public static int TriggerDepthToCanvasDepth(int triDepth) => GRADE_COUNT - triDepth;
}
