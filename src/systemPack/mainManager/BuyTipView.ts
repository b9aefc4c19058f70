/*
 * Shows dialogs with one or two buttons in a panel above a backdrop, never two at a time. Each
 * public `show...` method hands `_ask` a function that fills in the content; it runs at once when
 * nothing is open, otherwise after the dialogs before it. A tap goes through `_close`, which takes
 * the dialog off, runs the answer and then lets the next one in. Panel, buttons and content views
 * are reused from dialog to dialog, so `_show` has to set everything that may differ.
 */
import type { MaybeElement } from '../../../host/HostApi';
import { STATIC_RES } from '../../engine/resources/STATIC_RES';
import { Container } from '../middleWidget/Container';
import { ImgView } from '../middleWidget/picture/ImgView';
import { TextView } from '../middleWidget/text/TextView';
import { UIBaseView } from '../middleWidget/UIBaseView';
import { SceneData } from '../SceneData';
import { SALInterface } from '../sal/SALInterface';
import { SystemViewStatic } from '../tool/SystemViewStatic';
import { FlowerAmounts } from './FlowerAmounts';

type Callback = (() => void) | null;

interface Choice {
  label: string;
  /**
   * Without it a tap just closes the dialog.
   */
  onTap?: Callback;
}

interface Dialog {
  content: UIBaseView;
  left: Choice;
  /** Without it the left button stands in the middle. */
  right?: Choice;
}

const GAME_PLATFORM = 1;
/** The game platform counts in hundredths of a flower. */
const FLOWER = 100;

const MESSAGE_SIZE = 40;
const LABEL_SIZE = 45;
const BUTTON_MARGIN = 20;
const BUTTON_BOTTOM = 40;
/**
 * Given to `horizontal` or `left` to lift a constraint that an earlier dialog has set.
 */
const NO_CONSTRAINT = Number.NaN;
/** Milliseconds in which a second tap is still meant for the button that the first one has taken away. */
const DOUBLE_TAP = 300;

/** Asks the reader about purchases and tells how they went, one dialog after the other. */
export class BuyTipView {
  private readonly _layer = new Container();
  private readonly _backdrop = new ImgView();
  private readonly _panel = new ImgView();
  private readonly _left = new DialogButton('BuyTip/autoks.png', '#FFC065', -3);
  private readonly _right = new DialogButton('BuyTip/autojx.png', '#FFFFFF', 0);
  /**
   * The three contents are made when first needed, then kept and filled anew for each dialog.
   */
  private _message?: TextView;
  private _confirmation?: FlowerAmounts;
  private _topUp?: FlowerAmounts;
  /** Takes the taps where a button has just been, for what lies below. */
  private readonly _footprint = new Container();
  private _footprintTimer?: number;
  /**
   * Tells whether a dialog is open: `_ask`, `_close` and `update` go by it.
   */
  private _shown?: UIBaseView;
  /** Dialogs that were asked for while another one was open. */
  private _waiting: (() => void)[] = [];

  /**
   * The layer is scaled, so sizes inside it are screen sizes divided by the scale: at a scale of
   * 2, a screen 1080 wide takes a layer 540 wide.
   */
  constructor(parent: MaybeElement) {
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE: scale } = SystemViewStatic;
    SALInterface.SAL_addElement(parent, this._layer.node);
    SALInterface.SAL_setElementScale(this._layer.node, scale, scale);
    this._layer.width = SCREEN_WIDTH / scale;
    this._layer.height = SCREEN_HEIGHT / scale;
    this._layer.addChild(this._backdrop);
    this._backdrop.sizeGrid([1, 1, 1, 1], SCREEN_WIDTH / scale, SCREEN_HEIGHT / scale);
    this._backdrop.addChild(this._panel);
    this._panel.horizontal = 0;
    this._panel.vertical = 0;
    for (const button of [this._left, this._right]) {
      this._panel.addChild(button);
      button.bottom = BUTTON_BOTTOM;
    }
    const pictures = [this._backdrop, this._panel, this._left, this._right];
    let missing = pictures.length;
    // Counts down from four pictures. The panel appears with the last one, and a dialog that is
    // already open is then placed again.
    const onLoaded = () => {
      if (--missing > 0) return;
      this._panel.visible = true;
      this.update();
    };
    // Listening starts before the backdrop and the panel get their `src`, so that their loading
    // can't end unheard.
    for (const picture of pictures) picture.once(UIBaseView.LOAD_COMPLETE, onLoaded);
    this._backdrop.src = STATIC_RES.get('loadbg.png');
    this._panel.src = STATIC_RES.get('BuyTip/autobg.png');
    // Two separate switches: the backdrop shows while a dialog is open, the panel inside it once
    // the pictures are there.
    this._backdrop.visible = false;
    this._panel.visible = false;
    // Added after the backdrop, so it lies above it, and beside it rather than in it, so it stays
    // when the backdrop is hidden.
    this._layer.addChild(this._footprint);
    this._footprint.mouseThrough = false;
    this._footprint.visible = false;
  }

  showBuySuccessTip(callback?: Callback, message = '购买成功'): void {
    // The text is set inside the function, when the dialog's turn comes. Set right away, it would
    // overwrite the message of a dialog that is still open, as both use the same view.
    this._ask(() => {
      this._message ??= messageText();
      this._message.text = message;
      return { content: this._message, left: { label: '确定', onTap: callback } };
    });
  }

  /** The reader agrees to pay with money that isn't set apart for this work. */
  showNeedMoreMoneyView(cost: number, balance: number, onConfirm?: Callback, onCancel?: Callback): void {
    this._ask(() => {
      this._confirmation ??= new FlowerAmounts(0);
      setFlowers(this._confirmation, cost, balance);
      return {
        content: this._confirmation,
        left: { label: '取消', onTap: onCancel },
        right: { label: '确认购买', onTap: onConfirm },
      };
    });
  }

  /** The reader can't pay, and may buy flowers. */
  showBuyMoneyTipView(cost: number, balance: number, onTopUp?: Callback, onCancel?: Callback): void {
    this._ask(() => {
      this._topUp ??= new FlowerAmounts(105, '，#c[255,0,0]鲜花不足');
      setFlowers(this._topUp, cost, balance);
      return {
        content: this._topUp,
        left: { label: '取消', onTap: onCancel },
        right: { label: '鲜花充值', onTap: onTopUp },
      };
    });
  }

  openView(): void {
    this._backdrop.visible = true;
    this.update();
  }

  closeView(): void {
    this._backdrop.visible = false;
  }

  /** Places everything by the sizes of the moment. */
  update(): void {
    if (!this._shown) return;
    this._layer.update();
    // The panel goes first, since the other three stand in it.
    for (const part of [this._panel, this._shown, this._left, this._right]) part.refreshLayout();
  }

  /** Nobody hears of the dialogs that this ends. */
  reset(): void {
    this._waiting = [];
    this._takeOff();
  }

  dispose(): void {
    this.reset();
    // Otherwise the timer could still reach for the footprint after it is disposed of.
    SALInterface.SAL_clearTimeout(this._footprintTimer);
    // After `reset` none of the contents hangs in the panel, so they are disposed of one by one.
    for (const content of [this._message, this._confirmation, this._topUp]) content?.dispose();
    this._layer.dispose();
  }

  private _ask(dialog: () => Dialog): void {
    // What waits is the whole request, not a finished dialog: it goes through `_ask` again and is
    // filled in only then.
    if (this._shown) this._waiting.push(() => this._ask(dialog));
    else this._show(dialog());
  }

  private _show({ content, left, right }: Dialog): void {
    // The footprint lies above the panel and would take taps that are meant for the new buttons.
    this._footprint.visible = false;
    this._shown = content;
    this._panel.addChild(content);
    content.horizontal = 0;
    content.vertical = 0;
    this._left.setChoice(left.label, () => this._close(this._left, left.onTap));
    this._right.setChoice(right?.label ?? '', () => this._close(this._right, right?.onTap));
    // With one button, `horizontal` 0 centres it and `left` is lifted; with two, `left` is 20 and
    // `horizontal` is lifted. Both are set every time because the button keeps the values of the
    // last dialog.
    this._left.horizontal = right ? NO_CONSTRAINT : 0;
    this._left.left = right ? BUTTON_MARGIN : NO_CONSTRAINT;
    this._right.right = BUTTON_MARGIN;
    this._right.visible = right !== undefined;
    this.openView();
  }

  /**
   * The order matters. The footprint is measured while the button still stands, and the dialog is
   * off before the answer runs, so a dialog that the answer asks for opens at once. If B waits
   * while A's answer asks for C, C comes first and B follows when C closes.
   */
  private _close(button: DialogButton, onTap?: Callback): void {
    this._leaveFootprint(button);
    this._takeOff();
    onTap?.();
    // The answer may have led to a dialog of its own.
    if (!this._shown) this._waiting.shift()?.();
  }

  private _leaveFootprint(button: DialogButton): void {
    const { x, y } = button.localToGlobal();
    Object.assign(this._footprint, { x, y, visible: true });
    this._footprint.setWH(button.width, button.height);
    // A timer from an earlier tap would hide the new footprint too soon.
    SALInterface.SAL_clearTimeout(this._footprintTimer);
    this._footprintTimer = SALInterface.SAL_setTimeout(() => {
      this._footprint.visible = false;
    }, DOUBLE_TAP);
  }

  private _takeOff(): void {
    if (this._shown) this._panel.removeChild(this._shown);
    this._shown = undefined;
    this.closeView();
  }
}

/** A button of the panel: a picture with a label in its middle. */
class DialogButton extends ImgView {
  private readonly _label = new TextView();
  private _onTap?: () => void;

  constructor(picture: string, color: string, offset: number) {
    super();
    this.addChild(this._label);
    this._label.fontSize = LABEL_SIZE;
    this._label.fontColor = color;
    this._label.horizontal = 0;
    this._label.vertical = offset;
    // Lets a tap on the text reach the button below it.
    this._label.mouseThrough = true;
    // Registered once; it looks up `_onTap` at the tap, so `setChoice` can replace the answer
    // without adding a second listener.
    this.click(() => this._onTap?.(), this);
    this.src = STATIC_RES.get(picture);
  }

  setChoice(label: string, onTap: () => void): void {
    this._label.text = label;
    this._onTap = onTap;
  }

  /**
   * The label is centred in the button, so it is placed after it.
   */
  override refreshLayout(): void {
    super.refreshLayout();
    this._label.refreshLayout();
  }
}

function messageText(): TextView {
  const text = new TextView();
  text.fontSize = MESSAGE_SIZE;
  return text;
}

/**
 * Runs when the dialog is filled in, so the platform of that moment counts: a cost of 250 becomes
 * 2.5 on the game platform and stays 250 elsewhere.
 */
function setFlowers(amounts: FlowerAmounts, cost: number, balance: number): void {
  const unit = SceneData.inter_plat === GAME_PLATFORM ? FLOWER : 1;
  amounts.setAmounts(cost / unit, balance / unit);
}
