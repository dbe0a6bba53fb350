using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// A bar out of other elements: its first child is the image that grows, a second one goes along with the end of that.
/// </summary>
public sealed class ProgressBarElem : UIComponent
{
    const int UPDATE_PERCENT_FRAME_COUNT = 10;

    ImageView? _frontElem;
    UIComponent? _barElem;
    ProgressType progressType;

    // What was set before it could be shown.
    bool _hasCacheData;

    // What it shows, and what it is on its way to; 1.25 is once full and a quarter.
    float _width, _cachePercent, _targetPercent;
    int _updatePercentFrame;

    enum ProgressType
    {
        /// <summary>The image shows a part of itself.</summary>
        Filled,

        /// <summary>The image changes its width.</summary>
        Others,
    }

    /// <summary>Shows a share at once. Above 1 it starts again from empty.</summary>
    [ForScripts]
    public void SetPercent(float originPercent)
    {
        if (finishReadElemData) ShowPercent(originPercent > 1 ? originPercent % 1 : originPercent);
        else _hasCacheData = true;
        _cachePercent = originPercent;
    }

    /// <param name="gently">Goes there within some frames, over full and empty if it has to.</param>
    [ForScripts]
    public void SetPercent(float originPercent, bool gently)
    {
        if (gently) (_cachePercent, _targetPercent) = (_cachePercent % 1, originPercent);
        else SetPercent(originPercent);
        _updatePercentFrame = gently ? UPDATE_PERCENT_FRAME_COUNT : 0;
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
            var left = _updatePercentFrame--;
            // Exactly at last: a little more than full would be empty.
            SetPercent(left == 1 ? _targetPercent : _cachePercent + ((_targetPercent - _cachePercent) / left));
        }
    }

    void ShowPercent(float share)
    {
        if (_frontElem == null) return;
        if (progressType == ProgressType.Filled) _frontElem.SetFillAmount(share);
        else _frontElem.SetSize(_frontElem.GetSize() with { X = share * _width });
        _barElem?.SetPosition(share * _width, null, adaptRelolution: false, directly: false);
    }
}
