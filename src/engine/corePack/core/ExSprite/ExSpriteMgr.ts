import type { HostAction } from '../../../../../host/HostApi';
import { Dictionary } from '../../../../lib/Dictionary';
import type { TextColor } from '../../../root/LBaseText';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import { scaleOf } from '../../../utils/misc';
import { ExGroup } from './ExGroup';
import { ExSprite } from './ExSprite';
import { ExText } from './ExText';

const LINE_HEIGHT = 1.25;
/** Milliseconds for each character. */
const TYPING_SPEED = 20;

/**
 * The stage of performances: numbered pictures and texts in numbered groups. They come to life when a performance
 * first names them, lie above each other by their numbers, and go all together at its end.
 */
export class ExSpriteMgr extends LSprite {
  /** Pictures and texts; they share their numbers. */
  readonly spList = new Dictionary<ExSprite | ExText>();
  readonly groupList = new Dictionary<ExGroup>();

  constructor() {
    super();
    this.resizeWidthHeight(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
  }

  /** What has this number; a new picture, not on the stage yet, when nothing has. */
  getSprite(id: number): ExSprite | ExText {
    return this.spList.getValue(id) ?? this.createSprite(id);
  }

  getText(id: number): ExSprite | ExText {
    return this.spList.getValue(id) ?? this.createText(id);
  }

  /** The group of this number. All nodes have an operation of this name, for actions of the host. */
  override getGroup(id: number): ExGroup;
  override getGroup(actions: HostAction[]): HostAction;
  override getGroup(id: number | HostAction[]): ExGroup | HostAction {
    if (typeof id !== 'number') return super.getGroup(id);
    return this.groupList.getValue(id) ?? this.createGroup(id);
  }

  createSprite(id: number): ExSprite {
    const sprite = new ExSprite(id);
    this.spList.insert(id, sprite);
    return sprite;
  }

  createText(id: number): ExText {
    const text = new ExText(id);
    this.spList.insert(id, text);
    return text;
  }

  createGroup(id: number): ExGroup {
    const group = new ExGroup(id);
    this.groupList.insert(id, group);
    this.addChild(group);
    group.zIndex = id;
    return group;
  }

  /**
   * Shows a picture, by its address or resource key; what it was set to before stays. With `isScale` it's as wide as
   * the screen in the wide layout.
   */
  setSprite(
    id: number,
    src: string | null | undefined,
    groupId: number | null,
    anchorX: number,
    anchorY: number,
    isScale = false,
  ): void {
    const held = this.getSprite(id);
    const sprite = held instanceof ExSprite ? held : this._replace(held, () => this.createSprite(id));
    this._place(sprite, groupId);
    sprite.src = src?.includes('//') ? src : upper.fileMap?.getSrc(src);
    const enlarged = scaleOf(sprite.src);
    sprite.setSpriteScale(enlarged, enlarged);
    if (isScale && NqCommon.isSpecialShowShowUI) fitToScreen(sprite);
    sprite.setAnchor(anchorX, anchorY);
  }

  /** Shows a text, at once or typed; the size is in design pixels. No text is broken before the screen's edge. */
  setText(
    id: number,
    text: string,
    fontSize: number,
    color: TextColor,
    _maxWidth: number,
    fontSpace: number,
    showAll: boolean,
    groupId: number | null,
  ): void {
    const held = this.getText(id);
    const node = held instanceof ExText ? held : this._replace(held, () => this.createText(id));
    this._place(node, groupId);
    node.text = text;
    node.setConfig(
      color,
      fontSize * WindowStatic.BASE_RATIO_SCALE,
      LINE_HEIGHT,
      fontSpace,
      TYPING_SPEED,
      WindowStatic.BASE_UI_WIDTH,
      WindowStatic.BASE_UI_HEIGHT,
    );
    if (showAll) node.showAllText();
    else node.startRunText();
  }

  /** Clears the stage for the next performance. */
  disposeAll(): void {
    for (const each of this.spList.values) each.dispose();
    for (const group of this.groupList.values) group.dispose();
    this.spList.clear();
    this.groupList.clear();
  }

  override dispose(): void {
    if (this._isDispose) return;
    // Also what no group holds.
    this.disposeAll();
    super.dispose();
  }

  private _place(node: ExSprite | ExText, groupId: number | null): void {
    if (groupId !== null) node.group = this.getGroup(groupId);
    node.zIndex = node.id;
  }

  /** A number that stood for a text now stands for a picture, or the other way round. */
  private _replace<T>(old: ExSprite | ExText, create: () => T): T {
    old.dispose();
    return create();
  }
}

/** A picture that is still on its way tells its size when it has come. */
function fitToScreen(sprite: ExSprite): void {
  const { width } = sprite;
  if (width) {
    sprite.scale = WindowStatic.SCREEN_WIDTH / width;
    return;
  }
  const fit = () => {
    sprite.removeEventListener(LSprite.LOAD_COMPLETE, fit);
    if (sprite.width) sprite.scale = WindowStatic.SCREEN_WIDTH / sprite.width;
  };
  sprite.addEventListener(LSprite.LOAD_COMPLETE, fit);
}
