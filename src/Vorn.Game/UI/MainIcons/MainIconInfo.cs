using System.Numerics;
using CusProtobuf;
using Vorn.Core;

namespace Vorn.UI;

public sealed partial class MainIconManager
{
    /// <summary>Degrees, indexed by an icon's shake counter, which runs backwards.</summary>
    public static ReadOnlySpan<float> SHAKE_UPDATE_ANGLE_ARRAY => [0, 5, -5, -10, 5, 10, 20, -5, -10, -20, 0];

    /// <summary>One icon: its elements, its move between two positions, its shake and its timer.</summary>
    public sealed class MainIconInfo
    {
        readonly IconElements elements;
        Vector2 TargetPos;
        int ShakeUpdateLeftFrame;
        TimeInfo timeInfo;
        EffectRes? EffectItem;
        bool toShow;

        internal MainIconInfo(IconElements elements) => this.elements = elements;

        /// <summary>0 while the icon is pooled.</summary>
        public uint FuncId => IconEcont?.id ?? 0;

        public MainIconECont? IconEcont { get; private set; }

        /// <summary>The row of the slot that the icon occupies.</summary>
        public MainPosECont? PosEcont { get; private set; }

        /// <inheritdoc cref="IconArea.AnchorType"/>
        public uint AnchorType { get; private set; }

        /// <summary>Where the icon goes when the bar folds.</summary>
        public Vector2 SwitchPos { get; private set; }

        public int PosUpdateLeftFrame { get; private set; }

        /// <summary>The button, and the parent of the other elements.</summary>
        public UIComponent BgElem => elements.BgElem;

        public UIComponent TimeElem => elements.TimeElem;

        /// <summary>Setting this starts a move. A locked icon moves too, but stays visible.</summary>
        public bool ToShow
        {
            get => toShow;
            set
            {
                if (IconEcont == null || PosEcont == null) return;
                PosUpdateLeftFrame = UPDATE_FRAME_COUNT;
                TargetPos = value ? ShowPos : SwitchPos;
                toShow = value || IsLocked;
                if (value)
                {
                    ShowElem();
                    var position = FxTable.GetFxPos(AnchorType, ShowPos.X, ShowPos.Y, autoResolution: false);
                    EffectItem?.SetPosition(position.X, position.Y);
                }
                else
                {
                    StopEffect();
                }
            }
        }

        internal bool IsLocked => IconEcont?.isLock == 1;

        internal Vector2 ShowPos => PosEcont == null ? Vector2.Zero : new Vector2(PosEcont.showPosX, PosEcont.showPosY);

        static int ShakeCycle => SHAKE_UPDATE_ANGLE_ARRAY.Length + SHAKE_INTERVAL;

        /// <summary>Shows the icon at its fold position, from where it slides in.</summary>
        public void ShowElem()
        {
            elements.Show();
            elements.Position = SwitchPos;
        }

        public void HideElem()
        {
            elements.Position = ShowPos;
            elements.Hide();
        }

        public void UpdateTriggerPos()
        {
            BgElem.UpdateTriggerPos();
            elements.IconElem.UpdateTriggerPos();
        }

        /// <summary>Gives the icon, which is new or comes from the pool, a function.</summary>
        internal void InstantiateInfo(MainIconECont row, IconArea area)
        {
            IconEcont = row;
            AnchorType = area.AnchorType;
            ShakeUpdateLeftFrame = row.special == 1 ? ShakeCycle : 0;
            elements.Assign(row.id, area.Anchor, area.StartPosition);
            SetLook(new IconInfo(row.bg, row.icon, TextTable.GetTextByID(row.name)));
        }

        internal void RecycleInfo()
        {
            elements.Release();
            StopEffect();
            IconEcont = null;
            PosEcont = null;
            timeInfo = default;
            PosUpdateLeftFrame = 0;
        }

        internal void MoveToSlot(MainPosECont slot, Vector2 foldPosition, bool isUnfolded)
        {
            PosEcont = slot;
            SwitchPos = foldPosition;
            ToShow = isUnfolded;
        }

        internal void SetLook(IconInfo look)
        {
            BgElem.SetImage(look.bg);
            elements.IconElem.SetImage(look.icon);
            elements.NameElem.SetText(look.name);
        }

        internal void SetRedDot(RedDotInfo dot)
        {
            if (dot.count > 0) elements.IconElem.ShowPoint(dot.showCount);
            else elements.IconElem.HidePoint();
        }

        internal void SetTimer(TimeInfo timer)
        {
            timeInfo = timer;
            if (timer.IsSet) elements.TimeBgElem?.Show();
            else elements.TimeBgElem?.Hide();
            TimeElem.SetText(timer.IsSet ? timer.ClockText() : "");
        }

        internal void ChangeLanguage()
        {
            elements.NameElem.SetText(IconEcont!.name);
            TimeElem.SetText(timeInfo.ClockText());
        }

        /// <summary>Advances the move or, if there is none, the shake by one frame.</summary>
        internal void Animate(bool showsEffect)
        {
            if (PosUpdateLeftFrame > 0) UpdatePos(showsEffect);
            else if (ShakeUpdateLeftFrame > 0) UpdateShake();
        }

        /// <summary>Returns true if the timer has run out just now.</summary>
        internal bool UpdateTime()
        {
            if (!timeInfo.IsSet) return false;
            var hasRunOut = timeInfo.SecondsLeft < 0;
            if (hasRunOut) SetTimer(default);
            else TimeElem.SetText(timeInfo.CountdownText());
            return hasRunOut;
        }

        void UpdatePos(bool showsEffect)
        {
            elements.Position += (TargetPos - elements.Position) / PosUpdateLeftFrame;
            if (--PosUpdateLeftFrame > 0) return;
            if (!toShow)
            {
                HideElem();
                return;
            }
            if (showsEffect && IconEcont!.effectId > 0 && !timeInfo.IsOpeningTime && EffectItem?.ReallyActive != true)
            {
                // The previous effect may still be loading.
                StopEffect();
                EffectItem = EffectManager.Instance.CreateMainUIEffect(
                    IconEcont.effectId, AnchorType, TargetPos.X, TargetPos.Y, autoResolution: false);
            }
            UpdateTriggerPos();
        }

        void UpdateShake()
        {
            var angles = SHAKE_UPDATE_ANGLE_ARRAY;
            elements.IconElem.SetRotation(null, null, ShakeUpdateLeftFrame < angles.Length ? angles[ShakeUpdateLeftFrame] : 0);
            if (--ShakeUpdateLeftFrame == 0) ShakeUpdateLeftFrame = ShakeCycle;
        }

        void StopEffect()
        {
            EffectManager.Instance.StopEffect(EffectItem);
            EffectItem = null;
        }
    }
}
