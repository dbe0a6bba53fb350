using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// A progress bar made of child elements: the first is the fill image, and an optional second follows the end of the fill.
/// </summary>
public sealed class ProgressBarElem : UIComponent
{
    const int UPDATE_PERCENT_FRAME_COUNT = 10;

    ImageView? _frontElem;
    UIComponent? _barElem;
    ProgressType progressType;

    // A value was set before the element was ready.
    bool _hasCacheData;

    // Current and target progress may exceed 1: 1.25 means one full bar plus a quarter.
    float _width, _cachePercent, _targetPercent;
    int _updatePercentFrame;

    enum ProgressType
    {
        /// <summary>The image's fill amount changes.</summary>
        Filled,

        /// <summary>The image's width changes.</summary>
        Others,
    }

    /// <summary>Sets the progress immediately. Values above 1 wrap around.</summary>
    [ForScripts]
    public void SetPercent(float originPercent)
    {
        if (finishReadElemData) ShowPercent(originPercent > 1 ? originPercent % 1 : originPercent);
        else _hasCacheData = true;
        _cachePercent = originPercent;
    }

    /// <param name="gently">Animates over several frames, wrapping from full to empty if needed.</param>
    [ForScripts]
    public void SetPercent(float originPercent, bool gently)
    {
        if (gently)
        {
            _cachePercent %= 1;
            _targetPercent = originPercent;
        }
        else
        {
            SetPercent(originPercent);
        }
        _updatePercentFrame = gently ? UPDATE_PERCENT_FRAME_COUNT : 0;
    }

    public override void Recycle()
    {
        base.Recycle();
        _hasCacheData = false;
        _cachePercent = 0;
        _updatePercentFrame = 0;
    }

    public override void OnFinishReadElemData()
    {
        base.OnFinishReadElemData();
        var parts = Transform.Children;
        _frontElem = parts.Count > 0 ? parts[0].Object.Get<ImageView>() : null;
        if (_frontElem == null)
        {
            CustomDebug.LogErrorFormat("进度条组件构造错误(pnlCid:{0} elemCid:{1})", UiPanel?.CustomId ?? "", CustomID);
            return;
        }
        _width = GetSize().X;
        _barElem = parts.Count > 1 ? parts[1].Object.Get<UIComponent>() : null;
        progressType = _frontElem.GetImageType() == (int)ImageType.Filled ? ProgressType.Filled : ProgressType.Others;
    }

    /// <summary>Also resets the parts, whose size and position show the progress.</summary>
    internal override void ResetInPlace()
    {
        _frontElem?.ResetInPlace();
        _barElem?.ResetInPlace();
        base.ResetInPlace();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (!finishReadElemData) return;
        if (_hasCacheData)
        {
            _hasCacheData = false;
            SetPercent(_cachePercent);
        }
        else if (_updatePercentFrame > 0)
        {
            var framesLeft = _updatePercentFrame--;
            // Use the exact target on the last frame: a rounding error above 1 would wrap to empty.
            SetPercent(framesLeft == 1 ? _targetPercent : _cachePercent + ((_targetPercent - _cachePercent) / framesLeft));
        }
    }

    void ShowPercent(float fraction)
    {
        if (_frontElem == null) return;
        if (progressType == ProgressType.Filled) _frontElem.SetFillAmount(fraction);
        else _frontElem.SetSize(_frontElem.GetSize() with { X = fraction * _width });
        _barElem?.SetPosition(fraction * _width, null, adaptResolution: false, directly: false);
    }
}
