/*
 * Maps the names that a performance's lines can call to functions working on the running
 * ExSpriteEvent. A call checks and converts its raw values with the helpers at the end, then
 * changes a picture, text or group, starts a ZZTween, hands a made command to cmdMgr, or steers
 * the lines through jumpTo. Blocks are matched by key: if notes its success in if_result_ok, and
 * else reads it there. Variables live in ex_sprite_var on the event, while set_val writes to the
 * story's DataStore. Tweens don't hold up the lines that follow, so a script has to wait for them
 * itself.
 */
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { WindowStatic } from '../../../root/WindowStatic';
import { ZZTween } from '../../../root/ZZTween';
import { NqCommon } from '../../../sal/NqCommon';
import { numberOf } from '../../../utils/expression';
import { DataStore } from '../../data/DataStore';
import type { ExGroup } from '../ExSprite/ExGroup';
import type { ExSprite } from '../ExSprite/ExSprite';
import { ExText } from '../ExSprite/ExText';
import type { ExSpriteEvent } from './ExSpriteEvent';
import { calculate, isTrue, type ScriptValue } from './exScript';

/** What a call answers when the lines after it have to wait; any other answer means nothing. */
export const WAITS = 'waits';

/**
 * A call of a performance's line. Values that the line leaves out are undefined, so the defaults of the parameters
 * count; null stands for an empty value. A value of the wrong kind throws a SyntaxError, and the line is left out.
 */
type Call = (show: ExSpriteEvent, ...values: ScriptValue[]) => unknown;

/** The picture size that covers the screen unless the line names another. */
const COVER_WIDTH = 1200;
const COVER_HEIGHT = 1800;

/**
 * The status that role_fade_out sends, as lines of a performance name no single role.
 */
const ALL_ROLES = 3;
/**
 * Stands in the index fields of sounds and flashes whose settings come with the command itself.
 */
const OWN_SETTINGS = -1;

const calls: Record<string, Call> = {
  // Pictures and texts

  show_sprite(show, id, src, anchorX = 0, anchorY = 0, groupId = 0, isScale = false) {
    // A left-out groupId becomes 0, which is a real group, whereas an explicit null goes through
    // as null and leaves the picture where it is.
    show.exSpMgr.setSprite(num(id), text(src), group(groupId), num(anchorX), num(anchorY), Boolean(isScale));
  },
  show_text(
    show,
    id,
    words = '',
    size = 60,
    color = '#FFFFFF',
    width = 300,
    space = 1,
    showAll = true,
    groupId = 0,
  ) {
    // Variable codes are replaced before setText gets the words, so a text that shows a variable
    // has to be shown again after a change, as planeWindow does with its clock in each round.
    const filled = show.fill(text(words));
    const isWhole = Boolean(showAll);
    show.exSpMgr.setText(
      num(id),
      filled,
      num(size),
      text(color),
      num(width),
      num(space),
      isWhole,
      group(groupId),
    );
  },
  move(show, id, x, y) {
    place(sprite(show, id), x, y);
  },
  move_group(show, id, x, y) {
    place(show.exSpMgr.getGroup(num(id)), x, y);
  },
  move_to(show, id, x, y, time) {
    slide(sprite(show, id), x, y, time);
  },
  move_group_to(show, id, x, y, time) {
    slide(show.exSpMgr.getGroup(num(id)), x, y, time);
  },
  move_screen_center_x(show, id) {
    const node = sprite(show, id);
    // textWidth is divided by the ratio to bring it to the units of BASE_UI_WIDTH; a picture's
    // width is used as it is. With a base width of 1000, a node 300 wide gets innerX 350.
    const width = node instanceof ExText ? node.textWidth / WindowStatic.BASE_RATIO_SCALE : node.width;
    node.innerX = (WindowStatic.BASE_UI_WIDTH - width) / 2;
  },
  alpha(show, id, alpha) {
    sprite(show, id).alpha = num(alpha);
  },
  alpha_group(show, id, alpha) {
    show.exSpMgr.getGroup(num(id)).alpha = num(alpha);
  },
  alpha_to(show, id, alpha, time) {
    // Returns nothing, so the next line runs while the fade is still going on. The same holds for
    // the other calls ending in _to.
    ZZTween.get(sprite(show, id)).fadeTo(num(alpha), num(time));
  },
  alpha_group_to(show, id, alpha, time) {
    ZZTween.get(show.exSpMgr.getGroup(num(id))).fadeTo(num(alpha), num(time));
  },
  scale(show, id, x, y) {
    const node = sprite(show, id);
    node.setScaleX(num(x));
    node.setScaleY(num(y));
  },
  scale_group(show, id, x, y) {
    const node = show.exSpMgr.getGroup(num(id));
    node.scaleX = num(x);
    node.scaleY = num(y);
  },
  scale_add_to(show, id, x, y, time) {
    const node = sprite(show, id);
    // x and y are added to the present scale, not set: from 1.2, an x of 0.3 leads to 1.5, and 0
    // keeps that axis. Called during another scaling, it counts from the value reached so far.
    ZZTween.get(node).scaleTo(node.scaleX + num(x), node.scaleY + num(y), num(time));
  },
  rotation(show, id, angle) {
    sprite(show, id).rotation = num(angle);
  },
  rotation_group(show, id, angle) {
    show.exSpMgr.getGroup(num(id)).rotation = num(angle);
  },
  rotation_to(show, id, angle, time) {
    ZZTween.get(sprite(show, id)).rotationTo(num(angle), num(time));
  },
  rotation_group_to(show, id, angle, time) {
    ZZTween.get(show.exSpMgr.getGroup(num(id))).rotationTo(num(angle), num(time));
  },
  /** In the wide layout pictures can have their size already. */
  use_full_screen_scale(show, id, width, height, isFitted = false) {
    if (NqCommon.isSpecialShowShowUI && isFitted) return;
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    // Null, a left-out size and 0 all fall back to the cover size, which also avoids a division by
    // zero.
    const x = SCREEN_WIDTH / (num(width ?? 0) || COVER_WIDTH);
    const y = SCREEN_HEIGHT / (num(height ?? 0) || COVER_HEIGHT);
    // The larger ratio leaves no gap, at the price of an overhang. On a 1080 by 2340 screen, 1200
    // by 1800 gives 0.9 and 1.3; at 1.3 the picture is 1560 wide and exactly 2340 high.
    sprite(show, id).scale = Math.max(x, y);
  },
  registFrameAnim(show, id, sources, time, loop = true) {
    // Checked first, because map needs a list; text then rejects entries that are lists or objects
    // themselves.
    if (!Array.isArray(sources)) throw new SyntaxError('the pictures are no list');
    ZZTween.get(sprite(show, id)).registFrameAnim(sources.map(text), num(time), Boolean(loop));
  },
  resizeWH(show, id, width, height) {
    resize(sprite(show, id), width, height);
  },
  resize_group_wh(show, id, width, height) {
    resize(show.exSpMgr.getGroup(num(id)), width, height);
  },
  close_diff(show, id) {
    sprite(show, id).isUseInnerDiff = false;
  },
  close_group_diff(show, id) {
    show.exSpMgr.getGroup(num(id)).isUseInnerDiff = false;
  },

  // The scene around the performance

  play_se(show, status, soundUrl, time = 0) {
    // In a quick skip the line does nothing at all, whatever its status.
    if (NqCommon.isQuickSkip) return;
    const sound = {
      res_id: '',
      status,
      soundUrl,
      often_index: OWN_SETTINGS,
      time: String(time),
      volume: '100',
    };
    show.cmdMgr.play_se_vl(show.make(ScriptCode.PLAY_SE_VL, sound));
  },
  lightning_view(show, time = '0.5', color = '#ffffff') {
    const flash = { index: OWN_SETTINGS, time, color, wait_timeout: 0, ease: 0 };
    show.cmdMgr.lightning_view(show.make(ScriptCode.LIGHTNING_VIEW, flash));
  },
  change_fg(show, status, src, animation = 0) {
    show.cmdMgr.change_fg(show.make(ScriptCode.CHANGE_FG, { status, animation, fg_src: src }));
  },
  role_fade_out(show) {
    show.cmdMgr.role_fade_out(show.make(ScriptCode.ROLE_FADE_OUT, { status: ALL_ROLES }));
  },
  fade_message(show) {
    show.cmdMgr.fade_message();
  },
  half_core_move(show, position, distance, count, style) {
    const view = show.cmdMgr.viewMgr;
    // A view without this movement doesn't hold the performance: the call answers nothing and the
    // next line follows.
    if (!view.half_move_to) return;
    // resume stands for both outcomes, so that a failed movement can't leave the lines waiting for
    // good.
    view.half_move_to(num(position), num(distance), num(count), num(style)).then(show.resume, show.resume);
    return WAITS;
  },

  // The way through the lines

  wait(show, time) {
    // The answer has to be passed on, since the lines are held back by what a call returns.
    return show.wait(num(time));
  },
  click_continue(show) {
    return show.waitForTap();
  },
  set_ex_sprite_var(show, key, operator, value) {
    // Texts may hold codes of other variables, which are replaced first; numbers, lists and null
    // go in unchanged.
    const operand = typeof value === 'string' ? show.fill(value) : value;
    const variables = show.ex_sprite_var;
    // Keys are made texts, so 1 and '1' name the same variable. One that hasn't been set counts as
    // 0: adding 4 to it gives 4.
    variables.set(String(key), calculate(variables.get(String(key)) || 0, text(operator), operand));
  },
  // Unlike set_ex_sprite_var it takes a text operand as written, without show.fill. The check on
  // the result comes before the write, so a failing line leaves the stored value as it was.
  set_val(_show, index, operator, operand) {
    const store = DataStore.instance;
    const current = store.getValue(DataStore.VAR, num(index)) as ScriptValue;
    const value = calculate(current || 0, text(operator), operand);
    // A save couldn't keep it.
    if (typeof value === 'number' && !Number.isFinite(value))
      throw new SyntaxError('the result is no number');
    store.setValue(DataStore.VAR, num(index), value);
  },
  if(show, key, condition) {
    // A true condition goes on with the next line and leaves its key for else. A false one looks
    // for the else with this key and, where jumpTo finds none, goes to end_if.
    if (isTrue(show.fill(String(condition ?? '')))) show.if_result_ok.add(String(key));
    else if (!show.jumpTo('else', key)) show.jumpTo('end_if', key);
  },
  else(show, key) {
    // Reached at the end of a successful if block, so the else block is skipped.
    if (show.if_result_ok.has(String(key))) show.jumpTo('end_if', key);
  },
  // Like loop, it does nothing when it runs: it's a mark for jumpTo to find.
  end_if() {},
  loop() {},
  jump_loop(show, key) {
    show.jumpTo('loop', key);
  },
  break_loop(show, key) {
    // A loop ends at its jump_loop line, so that is the target for leaving it.
    show.jumpTo('jump_loop', key);
  },
  return(show) {
    return show.event_finish();
  },
  event_finish(show) {
    return show.event_finish();
  },
};

/** All that lines can call. A map, so that they reach nothing else by name. */
export const performanceCalls: ReadonlyMap<string, Call> = new Map(Object.entries(calls));

function num(value: ScriptValue): number {
  const number = numberOf(value);
  // Rejects NaN but not infinity, which is why set_val tests its result again.
  if (Number.isNaN(number)) throw new SyntaxError(`${value} is no number`);
  return number;
}

function text(value: ScriptValue): string {
  // Null is an object to typeof as well; the second test lets it through to become an empty text.
  if (typeof value === 'object' && value) throw new SyntaxError('a list is no text');
  return String(value ?? '');
}

/** Without a group a picture stays where it is. */
function group(id: ScriptValue): number | null {
  return id == null ? null : num(id);
}

function sprite(show: ExSpriteEvent, id: ScriptValue): ExSprite | ExText {
  return show.exSpMgr.getSprite(num(id));
}

type Movable = ExSprite | ExText | ExGroup;

function place(node: Movable, x: ScriptValue, y: ScriptValue): void {
  // A missing coordinate is set to null here, whereas slide falls back to the present one.
  node.innerX = x == null ? null : num(x);
  node.innerY = y == null ? null : num(y);
}

/** Without an x or y the node keeps the one it has. */
function slide(node: Movable, x: ScriptValue, y: ScriptValue, time: ScriptValue): void {
  ZZTween.get(node).moveInnerTo(num(x ?? node.innerX), num(y ?? node.innerY), num(time));
}

function resize(node: Movable, width: ScriptValue, height: ScriptValue): void {
  // Scripts give sizes in base units; with a ratio of 0.5, a width of 200 becomes 100.
  const ratio = WindowStatic.BASE_RATIO_SCALE;
  node.resizeWidthHeight(num(width) * ratio, num(height) * ratio);
}
