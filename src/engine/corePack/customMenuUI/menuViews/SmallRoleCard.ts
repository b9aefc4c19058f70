import { across, down } from '../../../root/designPixels';
import { LClipBox } from '../../../root/LClipBox';
import { LSprite } from '../../../root/LSprite';
import { Tween } from '../../../root/Tween';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { Utils } from '../../../utils/Utils';
import { adaptText, type CardContent, type CardFrames, CardPictures, cardText, place } from './cardParts';

/** Milliseconds. */
const SLIDE = 500;
const STAY = 5000;
const LEAVE = 300;

/** Design pixels. The card stands above the speech boxes. */
const CARD = { x: 180, y: 1130 };
const PORTRAIT = { x: 210, y: 1020, width: 350, height: 318 };
/** Figures are this much higher than wide; they are shown closer, without the air above their heads. */
const FIGURE = 2;
const CLOSER = 1.3;
const HEADROOM = 0.15;
const TEXT = { x: 420, width: 360 };
const NAME_SIZE = 46;
const TITLE_SIZE = 32;

/** Slides in, stays for a while and leaves; the story goes on meanwhile. */
export class SmallRoleCard extends LSprite {
  private readonly _panel = new LSprite();
  private _isLeaving = false;

  constructor(
    frames: CardFrames,
    content: CardContent,
    /** The story may go on. */
    private readonly _onShown: () => void,
    private readonly _onGone: () => void,
  ) {
    super();
    const { BASE_RATIO_SCALE, BASE_RATIO_X, BASE_RATIO_Y } = WindowStatic;
    const pictures = new CardPictures(frames);
    const ground = place(pictures.part('小卡片'), CARD.x, CARD.y);
    const role = pictures.role(content.picture);
    // Pictures of any size look over the card's upper edge, and end at the lower one.
    role.addEventListener(LSprite.LOAD_COMPLETE, () => {
      const isFigure = role.height > role.width * FIGURE;
      const scale = (PORTRAIT.width / role.width) * (isFigure ? CLOSER : 1);
      const above = isFigure ? role.height * scale * HEADROOM : 0;
      place(role, (PORTRAIT.width - role.width * scale) / 2, -above);
      role.scale = scale;
    });
    const portrait = place(new LClipBox(PORTRAIT.width, PORTRAIT.height), PORTRAIT.x, PORTRAIT.y);
    portrait.addChild(role);
    const name = cardText(adaptText(content.name, NAME_SIZE, TEXT.width), NAME_SIZE, TEXT.width);
    const title = cardText(Utils.replaceVTX(content.title), TITLE_SIZE, TEXT.width);
    ground.addChild(place(name, TEXT.x, 70 - NAME_SIZE / 2));
    ground.addChild(place(title, TEXT.x, 140 - TITLE_SIZE / 2));
    for (const text of [name, title]) text.showAllText();
    for (const part of [ground, role]) {
      part.mouseEnable = true;
      part.addEventListener(LSprite.CLICK, () => {
        this._onShown();
        this.leave();
      });
    }
    this._panel.addChild(ground);
    this._panel.addChild(portrait);
    this._panel.scale = BASE_RATIO_SCALE;
    // It reaches to the screen's edge, however wide that is.
    this._panel.x = 2 * BASE_RATIO_X;
    this._panel.y = BASE_RATIO_Y;
    if (NqCommon.isSpecialShowShowUI) this._panel.y -= down(100);
    this.addChild(this._panel);
    this.x = 1;
    pictures.whenLoaded(() => this._slideIn());
  }

  leave(): void {
    if (this._isLeaving || this._isDispose) return;
    this._isLeaving = true;
    Tween.removeTween(this);
    const { x, y, scaleX, scaleY } = this._panel;
    const away = { x: x + 0.3, y: y + 0.15, scaleX: scaleX * 0.1, scaleY: scaleY * 0.1, alpha: 0 };
    Tween.get(this._panel)
      .to(away, LEAVE)
      .call(() => this.dispose());
  }

  override dispose(): void {
    if (this._isDispose) return;
    Tween.removeTween(this);
    const { _onGone } = this;
    super.dispose();
    _onGone();
  }

  private _slideIn(): void {
    if (this._isLeaving || this._isDispose) return;
    const x = across(86);
    Tween.get(this)
      .to({ x }, SLIDE)
      .call(() => this._onShown())
      .wait(STAY)
      .call(() => this.leave());
  }
}
