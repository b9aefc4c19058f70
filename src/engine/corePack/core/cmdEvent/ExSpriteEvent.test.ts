import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { openStage, type Stage } from '../../../../../tests/kit/Stage';
import { LCanvas } from '../../../root/LCanvas';
import { NqCommon } from '../../../sal/NqCommon';
import { NPromise } from '../../../utils/NPromise';
import { DataStore } from '../../data/DataStore';
import { BaseCmdMgr } from '../BaseCmdMgr';
import type { BaseCore } from '../BaseCore';
import { ExSpriteMgr } from '../ExSprite/ExSpriteMgr';
import { ExText } from '../ExSprite/ExText';
import type { ViewManager } from '../ViewManager';
import { ExSpriteEvent } from './ExSpriteEvent';
import { registerCommands } from './registerCommands';

let stage: Stage;
let root: LCanvas;
let registry: ExSpriteMgr;
let core: BaseCore;
let view: ViewManager;

async function open(width = 540, height = 960): Promise<void> {
  stage = await openStage({ width, height, files: { 'door.png': coloredPicture('#a52', 300, 600) } });
  registerCommands();
  root = new LCanvas('player', width, height);
  registry = new ExSpriteMgr();
  root.addChild(registry);
  core = { noticeAutoSave: vi.fn(), getCmd: () => null } as unknown as BaseCore;
  view = { viewCore: core, exSpriteMgr: registry } as ViewManager;
  const cmdMgr = new BaseCmdMgr(view);
  cmdMgr.active();
  Object.assign(core, { cmdMgr });
  fakeUpper({ fileMap: { getSrc: key => (key ? `http://a/${key}.png` : null) } });
  vi.spyOn(console, 'warn').mockImplementation(() => {});
}

beforeEach(() => open());

afterEach(() => {
  NqCommon.isQuickSkip = false;
  NqCommon.bAutoPlayStory = false;
  NqCommon.isSpecialShowShowUI = false;
  fakeUpper({ fileMap: undefined });
  vi.restoreAllMocks();
  root.dispose();
  stage.close();
});

/** Starts a performance; lines of a text stand on lines of their own. */
function play(script: string): ExSpriteEvent {
  const scripts = script.trim().split('\n');
  const show = new ExSpriteEvent({ code: ScriptCode.EX_SPRITE, argv: { scripts } }, core);
  show.start();
  return show;
}

const x = (id: number) => registry.getSprite(id).innerX;

describe('the way through the lines', () => {
  it.each([
    ['1==2', 10],
    ['1==1', 0],
  ])('takes one side of a condition: %s', (condition, expected) => {
    play(`if('a','${condition}')\nmove(1,0,0)\nelse('a')\nmove(1,10,0)\nend_if('a')\nmove(2,5,0)\nwait(100)`);
    expect([x(1), x(2)]).toEqual([expected, 5]);
  });

  it('goes round a loop, a frame each time, until it is broken off', async () => {
    const show = play(`
      loop('L')
      wait(16)
      set_ex_sprite_var(1,'+',1)
      if('k','#ex_sprite_var[1]>=3')
      break_loop('L')
      end_if('k')
      jump_loop('L')
      event_finish()`);
    const rounds: number[] = [];
    while (!show.finish) {
      rounds.push(Number(show.ex_sprite_var.get('1') ?? 0));
      await stage.frames();
    }
    expect(new Set(rounds)).toEqual(new Set([0, 1, 2]));
  });

  it('waits by the clock of the engine', async () => {
    const show = play('wait(500)\nevent_finish()');
    await stage.wait(480);
    expect(show.finish).toBe(false);
    await stage.wait(60);
    expect(show.finish).toBe(true);
  });

  it('waits for a tap, wherever it comes', async () => {
    const show = play('click_continue()\nevent_finish()');
    await stage.wait(5000);
    expect(show.finish).toBe(false);
    await stage.tap(20, 900);
    await stage.frames();
    expect(show.finish).toBe(true);
  });

  it('needs no tap in auto-play', async () => {
    const waiting = play('click_continue()\nevent_finish()');
    NqCommon.bAutoPlayStory = true;
    await stage.frames(3);
    expect(waiting.finish).toBe(true);

    const show = play('click_continue()\nevent_finish()');
    await stage.wait(1900);
    expect(show.finish).toBe(false);
    await stage.wait(200);
    expect(show.finish).toBe(true);
  });

  it('waits for nothing in fast-forward', () => {
    NqCommon.isQuickSkip = true;
    const sound = vi.spyOn(core.cmdMgr, 'play_se_vl');
    expect(play("wait(3000)\nplay_se(1,'a')\nclick_continue()\nevent_finish()").finish).toBe(true);
    expect(sound).not.toHaveBeenCalled();
  });

  it('goes on when a role has walked, also one that has nowhere to go', async () => {
    view.half_move_to = vi.fn(() => new NPromise(resolve => resolve()));
    const show = play("half_core_move('1',0,2,0)\nevent_finish()");
    await stage.frames(2);
    expect(show.finish).toBe(true);
    expect(view.half_move_to).toHaveBeenCalledWith(1, 0, 2, 0);
  });
});

describe('a script with faults', () => {
  it.each(['move(1,0,0)', 'return()\nwait(99999)'])(
    'ends the performance where its lines end: %s',
    script => {
      expect(play(script).finish).toBe(true);
    },
  );

  it.each([
    'move(1,',
    'constructor()',
    'dispose()',
    "move('a',1,1)",
    "registFrameAnim(1,'a',9)",
    "set_val(1,'~',2)",
    "set_ex_sprite_var(1,'valueOf',2)",
  ])('leaves out %s', line => {
    play(`${line}\nmove(2,7,0)\nwait(100)`);
    expect(x(2)).toBe(7);
    expect(console.warn).toHaveBeenCalledTimes(1);
  });

  it('lets the frames go on in a loop that never waits', async () => {
    const show = play("loop('a')\nset_ex_sprite_var(0,'+',1)\njump_loop('a')");
    const first = Number(show.ex_sprite_var.get('0'));
    await stage.frames();
    expect(show.ex_sprite_var.get('0')).toBeGreaterThan(first);
  });
});

it('changes values of the story and reads them through their codes', () => {
  const store = DataStore.instance;
  store.setValue(DataStore.VAR, 3, 5);
  play(`
    set_val(3,'*',4)
    set_val(3,'/',0)
    set_ex_sprite_var(0,'=','#V[3]')
    set_ex_sprite_var(0,'+',1)
    move(1,0,0)
    if('a','#V[3]==20&&#ex_sprite_var[0]==21')
    move(1,1,0)
    end_if('a')
    wait(9)`);
  expect([store.getValue(DataStore.VAR, 3), x(1)]).toEqual([20, 1]);
});

it('hands sounds, roles and overlays on to the scene', () => {
  const { cmdMgr } = core;
  const seen: unknown[] = [];
  for (const name of [
    'play_se_vl',
    'change_fg',
    'role_fade_out',
    'lightning_view',
    'fade_message',
  ] as const) {
    vi.spyOn(cmdMgr, name).mockImplementation((command?: unknown) => void seen.push([name, command]));
  }
  play(`
    play_se(1,'http://a/bell.mp3',1.5)
    change_fg(1,'http://a/fog.png',300)
    role_fade_out(3)
    lightning_view()
    fade_message()
    event_finish()`);
  expect(seen).toEqual([
    ['play_se_vl', expect.objectContaining({ sound_url: 'http://a/bell.mp3', time: 1000, vol: 100 })],
    ['change_fg', expect.objectContaining({ fgSrc: 'http://a/fog.png', status: 1 })],
    ['role_fade_out', expect.objectContaining({ status: 3 })],
    ['lightning_view', expect.objectContaining({ time: 500, color: '#ffffff' })],
    ['fade_message', undefined],
  ]);
});

it('ends for good, clears the stage, and can be played again', async () => {
  const show = play(
    "set_ex_sprite_var(0,'+',1)\nshow_sprite(1,'door',0,0,2)\nmove_to(1,9,9,900)\nwait(50)\nevent_finish()",
  );
  const ended = vi.fn();
  await stage.wait(100);
  expect([show.finish, registry.childList, registry.spList.length]).toEqual([true, [], 0]);

  show.finish = false;
  show.start().then(ended);
  expect(show.ex_sprite_var.get('0')).toBe(1);
  await stage.wait(100);
  expect(ended).toHaveBeenCalledTimes(1);
});

describe('pictures and texts', () => {
  it('stand in groups, by address or key, in the size of the screen', async () => {
    play(`
      show_sprite(5,'door',0.5,0.5,2)
      show_sprite(3,'http://a/door.png',0,0,2)
      show_text('7','Hour #ex_sprite_var[0]',60,'#FFFFFF',undefined,undefined,true,4)
      move_screen_center_x(7)
      wait(99)`);
    const [door, text] = [registry.getSprite(5), registry.getText(7)];
    expect(door).toMatchObject({ src: 'http://a/door.png', scaleX: 0.5, anchorX: 0.5, zIndex: 5 });
    expect(door.parent).toBe(registry.getGroup(2));
    expect(registry.getGroup(2).zIndex).toBe(2);
    expect(stage.texts()).toEqual(['Hour 0']);
    expect(text.innerX).toBeCloseTo(540 - (text as ExText).textWidth);
  });

  it('keep their places when they change groups', () => {
    play("show_sprite(5,'door')\nmove(5,8,9)\nalpha(5,0.5)\nshow_sprite(5,'door',0,0,3)\nwait(9)");
    expect(registry.getSprite(5)).toMatchObject({ innerX: 8, innerY: 9, alpha: 0.5 });
    expect(registry.getSprite(5).parent).toBe(registry.getGroup(3));
  });

  it('move, fade, grow and turn side by side', async () => {
    play(`
      show_sprite(1,'door')
      move(1,0,100)
      move_to(1,null,300,400)
      alpha_to(1,0,400)
      scale_add_to(1,0.5,0,400)
      rotation_to(1,90,400)
      wait(9999)`);
    await stage.wait(200);
    const door = registry.getSprite(1);
    expect(door.innerY).toBeGreaterThan(180);
    expect(door.innerY).toBeLessThan(230);
    await stage.wait(300);
    expect(door).toMatchObject({ innerX: 0, innerY: 300, alpha: 0, scaleX: 1, scaleY: 0.5, rotation: 90 });
  });

  it('turn in their places with their group, and show nothing outside its size', async () => {
    const isDoorAt = async (left: number, top: number) => {
      await stage.frames(2);
      const context = stage.machine.surfaces[0].canvas.getContext('2d');
      return context.getImageData(left, top, 1, 1).data[0] > 100;
    };
    play("show_sprite(1,'door',0.5,0.5,1)\nmove(1,540,960)\nrotation_group(1,90)\nwait(9999)");
    // The door is 150 by 300 pixels on this screen, and lies on its side.
    expect([await isDoorAt(270 + 140, 480), await isDoorAt(270, 480 + 140)]).toEqual([true, false]);
    play('resize_group_wh(1,540,1920)\nwait(9999)');
    expect([await isDoorAt(270 + 140, 480), await isDoorAt(270 - 140, 480)]).toEqual([false, true]);
  });

  it('can take over a number from the other kind', () => {
    play("move(1,5,5)\nshow_text(1,'Now')\nwait(9)");
    expect(registry.getSprite(1)).toBeInstanceOf(ExText);
    play("show_sprite(1,'door')\nwait(9)");
    expect(registry.getSprite(1)).not.toBeInstanceOf(ExText);
    expect(stage.texts()).toEqual([]);
  });

  it('fit the wide screen once their size is known', async () => {
    NqCommon.isSpecialShowShowUI = true;
    play("show_sprite(1,'door',0,0,0,true)\nuse_full_screen_scale(1,null,null,true)\nwait(9999)");
    await stage.frames(2);
    expect(registry.getSprite(1).scaleX).toBeCloseTo(540 / 300);
  });
});
