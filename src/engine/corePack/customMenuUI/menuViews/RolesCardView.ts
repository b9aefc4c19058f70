import { HTTPURL } from '../../../config/HTTPURL';
import { LSprite } from '../../../root/LSprite';
import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import { UtilFun } from '../../../utils/UtilFun';
import { CoreMgr } from '../../CoreMgr';
import type { BaseCore } from '../../core/BaseCore';
import { RolesCardVI } from '../../core/cmdEvent/RolesCardVI';
import { isTrueResult, VarCompare } from '../../core/cmdEvent/VarCompare';
import { leaveInRecording } from '../../core/recordedLook';
import { EndingFun } from '../../core/TheEnd/EndingFun';
import { EndingStatic } from '../../core/TheEnd/EndingStatic';
import { type Role, RoleList, type RoleStory } from '../../file/RoleList';
import { CustomUIStatic } from '../CustomUIStatic';
import { CustomFunc } from '../func/CustomFunc';
import type { CardContent, CardFrames } from './cardParts';
import { LargeRoleCard } from './LargeRoleCard';
import { SmallRoleCard } from './SmallRoleCard';

const LARGE = 1;

/** How long a recording looks at a large card, in milliseconds. */
const RECORDED_LOOK = 10_000;

export interface CardRequest {
  rolesCardType: number;
  roleInfo?: Role | null;
}

/** Introduces roles with cards, one at a time. */
export class RolesCardView extends LSprite {
  private static _instance?: RolesCardView;

  private _frames?: CardFrames;
  private _coming?: Promise<void>;
  private _small: SmallRoleCard | null = null;
  private _large: LargeRoleCard | null = null;
  /** Lets the story go on, once. */
  private _cmdCallback: (() => void) | null = null;
  /** The core in whose story the card lies. */
  private _core?: BaseCore | null;
  private _condition: VarCompare | null = null;
  private readonly _showAgain = () => this._showLarge();
  private readonly _removeSmall = () => this._small?.dispose();
  private readonly _removeAll = () => {
    this._small?.leave();
    this._dropLarge();
  };

  static get instance(): RolesCardView {
    RolesCardView._instance ??= new RolesCardView();
    return RolesCardView._instance;
  }

  constructor() {
    super();
    CustomFunc.instance.observe.watch(CustomUIStatic.RUN_NEXT_IN_CARD, this._showAgain);
    PublicWatch.instance.observe.watch('destroyCard', this._removeAll);
    this.addEventListener(LSprite.ENTER_FREAM, this._update, this);
  }

  /** Fetches where the parts of the cards lie. A story doesn't wait for a card that can't be had. */
  initJSON(): Promise<void> {
    if (this._frames) return Promise.resolve();
    this._coming ??= new Promise<void>(resolve => {
      const take = (_status: number, answer?: { frames?: CardFrames }) => {
        if (answer?.frames) this._frames = answer.frames;
        resolve();
      };
      UtilFun.request(HTTPURL.ROLES_CARD_JSON, 'get', 'json', take, undefined, null, true);
    }).then(() => {
      this._coming = undefined;
    });
    return this._coming;
  }

  /** Calls back when the story may go on; at once when there is nothing to show. */
  showCard({ rolesCardType, roleInfo }: CardRequest, callback: () => void): void {
    const story = roleInfo?.role_story;
    const isLarge = Number(rolesCardType) === LARGE;
    const isUnseen = NqCommon.isQuickSkip || (NqCommon.isSpecialShowShowUI && isLarge);
    if (isUnseen || !roleInfo || !story || (!story.content && !story.title)) {
      callback();
      return;
    }
    this._cmdCallback = callback;
    this._core = CoreMgr.instance.core;
    const content = {
      picture: RolesCardVI.pictureOf(roleInfo, isLarge) ?? '',
      name: RoleList.instance.getStyleNameByBeanId(story.image_bean_id ?? '') || roleInfo.role_name,
      title: story.title ?? '',
      content: story.content ?? '',
    };
    this._small?.leave();
    if (isLarge) this._openLarge(content, roleInfo.role_id, story);
    else this._openSmall(content);
  }

  /** The story itself has gone on in another core, where a small card stays until its time is over. */
  follow(): void {
    this._dropLarge();
    this._core = CoreMgr.instance.core;
  }

  override dispose(): void {
    if (this._isDispose) return;
    CustomFunc.instance.observe.removeWatch(CustomUIStatic.RUN_NEXT_IN_CARD, this._showAgain);
    PublicWatch.instance.observe.removeWatch('destroyCard', this._removeAll);
    this._small?.dispose();
    if (RolesCardView._instance === this) RolesCardView._instance = undefined;
    super.dispose();
  }

  private _goOn(): void {
    const callback = this._cmdCallback;
    this._cmdCallback = null;
    callback?.();
  }

  private _openSmall(content: CardContent): void {
    const { observe } = EndingFun.instance;
    const card: SmallRoleCard = new SmallRoleCard(
      this._frames ?? {},
      content,
      () => {
        if (this._small === card) this._goOn();
      },
      () => {
        if (this._small !== card) return;
        this._small = null;
        observe.removeWatch(EndingStatic.OPEN_VIEW, this._removeSmall);
      },
    );
    observe.removeWatch(EndingStatic.OPEN_VIEW, this._removeSmall);
    observe.watch(EndingStatic.OPEN_VIEW, this._removeSmall);
    card.visible = !isMenuOpen();
    this._small = card;
    this.addChild(card);
  }

  private _openLarge(content: CardContent, roleId: string, story: RoleStory): void {
    this._dropLarge();
    const card = new LargeRoleCard(
      this._frames ?? {},
      content,
      () => this._showLarge(),
      () => {
        card.visible = false;
        PublicWatch.instance.observe.notice('checkoutRoleDetail', { roleId });
      },
      () => {
        this._dropLarge();
        this._goOn();
      },
    );
    this._large = card;
    this.addChild(card);
    leaveInRecording(
      RECORDED_LOOK,
      () => this._large !== card,
      () => card.close(),
    );
    const condition = new VarCompare({ conditions: story.conditions ?? [] });
    this._condition = condition;
    condition.init().then(result => {
      if (this._large === card && story.conditions?.length) card.hasLink = isTrueResult(result);
    });
  }

  private _showLarge(): void {
    if (this._large?.isReady && !isMenuOpen()) this._large.visible = true;
  }

  private _dropLarge(): void {
    this._large?.dispose();
    this._large = null;
    this._condition = null;
  }

  /** However the reader leaves the menu, a large card is there again; elsewhere in the story there is none. */
  private _update(): void {
    if (!this._small && !this._large) return;
    if (CoreMgr.instance.core !== this._core) {
      this._removeAll();
      return;
    }
    this._condition?.update();
    if (this._large && !this._large.visible && CoreMgr.instance.checkGameViewUpdate()) this._showLarge();
  }
}

const isMenuOpen = () => CoreMgr.instance.customUIView?.isShowMenu ?? false;
