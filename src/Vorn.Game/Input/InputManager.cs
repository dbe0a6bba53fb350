using System.Runtime.CompilerServices;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Polls the input sources once per frame and owns the dispatcher that routes touches to trigger areas.</summary>
public sealed class InputManager
{
    readonly TouchInput input = new();
    readonly AIInput aiInput = new();
    readonly KeyboardInput keyboardInput = new();
    UISelection? uiSelection;
    bool isActive;

    public static InputManager Instance => Shared.Of<InputManager>();

    public void Init()
    {
        isActive = true;
        input.Init();
        aiInput.Init();
        uiSelection = new UISelection();
        uiSelection.Init();
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        if (!isActive || uiSelection == null) return;
        aiInput.Update(uiSelection);
        input.Update(uiSelection);
        keyboardInput.Update();
    }

    /// <param name="active">False ignores all player input.</param>
    public void SetActive(bool active) => isActive = active;

    public void RegistUITrigger(UITriggerAera uia) => uiSelection?.RegistUITriggerAera(uia);

    public void RemoveUITrigger(string id) => uiSelection?.RemoveUITriggerAera(id);

    public void RemoveUITrigger(UITriggerAera uia) => uiSelection?.RemoveUITriggerAera(uia);

    /// <param name="callback">Receives the pinch amount: positive zooms out, negative zooms in.</param>
    public void RegistZoomEvent(BaseDelegate<float> callback) => uiSelection?.RegistZoomCallback(callback);

    public void RemoveZoomEvent(BaseDelegate<float> callback) => uiSelection?.RemoveZoomCallback(callback);

    /// <inheritdoc cref="UISelection.FindMaxLevel"/>
    public int GetMaxActiveUILevel() => uiSelection?.FindMaxLevel() ?? -1;

    public UITriggerAera? GetUiTriggerArea(string triggerId) => uiSelection?.GetTriggerArea(triggerId);

    public void Destroy()
    {
        uiSelection?.Destroy();
        input.Destroy();
        Shared.Forget<InputManager>();
    }
}
