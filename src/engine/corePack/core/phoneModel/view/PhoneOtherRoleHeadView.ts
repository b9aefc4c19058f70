import { HTTPURL } from '../../../../config/HTTPURL';
import { down } from '../../../../root/designPixels';
import { LSprite } from '../../../../root/LSprite';
import { LText } from '../../../../root/LText';
import { WindowStatic } from '../../../../root/WindowStatic';
import { SALInterface } from '../../../../sal/SALInterface';
import { request } from '../../../../utils/request';
import { replaceEffectText } from '../../../../utils/textCodes';
import type { ChapterExpression } from '../../../createScript/chapterScript';
import { FileMap } from '../../../file/FileMap';
import { RoleList } from '../../../file/RoleList';
import type { BaseCore } from '../../BaseCore';
import { storyText } from '../../dispatch/storyText';
import type { LookColour } from '../../HalfCoreView/halfLook';
import { type ShakeRequest, ShakeTool } from '../../Shake/ShakeTool';
import { PhoneComponent } from '../component/PhoneComponent';
import type { CallTextLook, PhoneLook } from '../phoneLook';
import { shakeWithTexts } from './shakeWithTexts';

/** Side of the round frame at a scale of 1, in design pixels; portraits are drawn for it. */
const FRAME = 510;
/** How much higher than wide a portrait is from which a head looks out over the frame. */
const LEAST_HEIGHT = 1.15;
/** How much higher it may be. Of a longer figure, only the upper part is on the phone. */
const MOST_HEIGHT = 1.5;
/** Design pixels by which the texts stand higher without a picture. */
const WITHOUT_FACE = 200;

/** Characters of the tip that are shown, and what stands for the rest. */
const TIP_LENGTH = 15;
const REST = '...';

/** Room for a text between the edges of the screen, in design pixels. */
const TEXT_WIDTH = 920;
/** Long names are drawn smaller, down to this share of their size. */
const SMALLEST = 0.6;

/** What a phone chapter says of its call. */
export interface CallSettings extends ChapterExpression {
  /** 0: name and tip stand alone. */
  is_show_phone_face?: number;
  /** The first one calls; without anybody it's the platform's default role. */
  roles?: { role_id?: string; image_id?: string }[];
  tip_text?: string | null;
  /** For name and tip; without it the look's own colours count. */
  tip_text_color?: LookColour | null;
}

/** Tells who is on the phone: a portrait in a round frame, a name and a tip such as "Calling…". Fills the design area. */
export class PhoneOtherRoleHeadView extends PhoneComponent {
  readonly headGroup = new LSprite();
  readonly headBg = new LSprite();
  readonly head = new LSprite();
  readonly roleName = new LText();
  readonly talkText = new LText();
  /** The last call: what comes late for an earlier one is dropped. */
  private _call: CallSettings | null = null;

  constructor(
    readonly uiData: PhoneLook,
    private readonly _core?: BaseCore | null,
  ) {
    super();
    this.headGroup.addChild(this.headBg);
    this.headGroup.addChild(this.head);
    for (const part of [this.headGroup, this.roleName, this.talkText]) this.addChild(part);
    this.init();
    // Also one that nobody has waited for any longer.
    this.head.addEventListener(LSprite.LOAD_COMPLETE, this._placeHead, this);
    ShakeTool.getInstance().addEventListener(ShakeTool.SHAKE_EVENT, this.addShake, this);
  }

  init(): void {
    const { pic_src, phone } = this.uiData;
    const side = this._side;
    const { BASE_RATIO_SCALE, BASE_UI_WIDTH, BASE_UI_HEIGHT } = WindowStatic;
    const { x, y, w, h } = phone.otherHeadBg.src;
    this.resizeWidthHeight(BASE_UI_WIDTH * BASE_RATIO_SCALE, BASE_UI_HEIGHT * BASE_RATIO_SCALE);
    this.headGroup.resizeWidthHeight(side, side);
    this.headBg.setAtlas(HTTPURL.CDN_URL + pic_src, [x, y, w, h]);
    this.headBg.sizeGrid([0, 0, 0, 0], side, side);
  }

  /** Fills in who is calling; the callback comes when all of it is there. */
  refreshData(call: CallSettings, done: () => void): void {
    this._call = call;
    let isReady = false;
    // The portrait may come once more, when the platform was slow.
    const ready = () => {
      if (!isReady) done();
      isReady = true;
    };
    const { role_id, image_id = '' } = call.roles?.[0] ?? {};
    const show = (name: string, portrait?: string | null) => {
      if (call === this._call) this.setData(name, portrait, call.tip_text, call.tip_text_color, ready);
    };
    if (!role_id) {
      this.requestRoleData(show);
      return;
    }
    const { instance: roles } = RoleList;
    const name = roles.getImageNameByImageBeanId(role_id, image_id) || roles.getRole(role_id).role_name;
    show(name, FileMap.instance.getSrc(roles.getImageIdByImageBeanId(role_id, image_id), 0, 'm'));
  }

  /** Asks the platform for the role that calls when the chapter names none. */
  requestRoleData(show: (name: string, portrait?: string) => void): void {
    const answered = (status: number, answer?: { data?: { data?: { image_info_url: string }[] } }) => {
      const role = status === 200 ? answer?.data?.data?.[0] : undefined;
      if (!role) console.warn('默认形象请求失败，检查phoneOtherRoleHeadVIew');
      show('', role && `${HTTPURL.CDN_URL}${role.image_info_url}_m_0_0_1080`);
    };
    request(HTTPURL.GET_DEFAULT_ROLE, 'get', 'json', answered, undefined, undefined, true);
  }

  setData(
    name: string,
    portrait: string | null | undefined,
    tip: string | null | undefined,
    colour: LookColour | null | undefined,
    done: () => void,
  ): void {
    const call = this._call;
    if (!this.head.src) this.head.visible = false;
    this.loadRes([[this.head, portrait]]).then(() => {
      if (!call || call !== this._call) return;
      this.headGroup.visible = call.is_show_phone_face !== 0;
      this._placeHead();
      const { roleName, talkTip } = this.uiData.phone;
      this._write(this.roleName, roleName, this._plain(name), colour);
      this._write(this.talkText, talkTip, shortened(this._plain(tip)), colour);
      this.refreshPosition();
      done();
    });
  }

  refreshPosition(): void {
    const { otherHead, roleName, talkTip } = this.uiData.phone;
    const rise = this.headGroup.visible ? 0 : WITHOUT_FACE;
    this.headGroup.x = (this.containerWidth - this._side) / 2 / WindowStatic.SCREEN_WIDTH;
    this.headGroup.y = down(otherHead.y);
    for (const text of [this.roleName, this.talkText]) text.middleLR = 0;
    this.roleName.y = down(roleName.y - rise);
    this.talkText.y = down(talkTip.y - rise);
  }

  addShake(requests: readonly ShakeRequest[]): void {
    shakeWithTexts(this, requests);
  }

  override dispose(): void {
    if (this._isDispose) return;
    ShakeTool.getInstance().removeTarget(this.addShake, this);
    this._call = null;
    super.dispose();
  }

  /** Of the frame, in screen pixels. */
  private get _side(): number {
    return FRAME * this.uiData.phone.otherHead.scale * WindowStatic.BASE_RATIO_SCALE;
  }

  /**
   * The portrait is as wide as the frame and stands on its lower edge. The head may look out over the frame; shoulders
   * are cut to its round.
   */
  private _placeHead(): void {
    const { head } = this;
    const { width, height } = head;
    head.visible = Boolean(head.src && width && height);
    if (!head.visible) return;
    const diameter = Math.min(width, height);
    const scale = this._side / diameter;
    const end = Math.min(height, diameter * MOST_HEIGHT);
    head.scale = scale;
    head.x = (this._side - width * scale) / 2 / WindowStatic.SCREEN_WIDTH;
    head.y = (this._side - end * scale) / WindowStatic.SCREEN_HEIGHT;
    cutRound(head, width, end, diameter / 2);
  }

  private _plain(text: string | null | undefined): string {
    return replaceEffectText(storyText(text, this._core?.buttonDataStore)).replace(/\s+/g, ' ');
  }

  private _write(
    label: LText,
    { textSize, textColor }: CallTextLook,
    text: string,
    colour: LookColour | null | undefined,
  ): void {
    const own = colour ?? textColor;
    const room = TEXT_WIDTH * WindowStatic.BASE_RATIO_SCALE;
    const size = textSize * WindowStatic.BASE_RATIO_SCALE;
    // Labels add what a colour lacks to the list that they get.
    label.textColor = typeof own === 'string' ? own : [...own];
    label.textSize = size;
    label.text = text;
    if (label.width <= room) return;
    label.textSize = Math.max(size * SMALLEST, Math.floor((size * room) / label.width));
    const characters = [...text];
    while (label.width > room && characters.length > 0) {
      characters.pop();
      label.text = characters.join('') + REST;
    }
  }
}

function shortened(tip: string): string {
  return tip.length > TIP_LENGTH ? tip.slice(0, TIP_LENGTH) + REST : tip;
}

/** Cuts what leaves the round below its middle, and above it too when no head is high enough to look out. */
function cutRound(picture: LSprite, width: number, end: number, radius: number): void {
  const middle = end - radius;
  const isHigh = end > radius * 2 * LEAST_HEIGHT;
  SALInterface.SAL_setMask(picture.dom, {
    type: 'path',
    paths: [
      ['setSize', width, end],
      ['fillStyle', '#fff'],
      ['beginPath'],
      ['rect', width / 2 - radius, 0, radius * 2, isHigh ? middle : 0],
      ['arc', width / 2, middle, radius, 0, 360],
      ['fill'],
    ],
  });
}
