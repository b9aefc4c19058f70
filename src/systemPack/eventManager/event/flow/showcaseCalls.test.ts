/*
 * Plays a scene and a showcase against each other: the scene calls a public list of the showcase,
 * which may call a list of the scene back. Two interpreters serve the scene, one for the calling
 * script and one for the lists called back. What is said shows that each caller waits for what it
 * called, and that calls which lead nowhere don't hold the script.
 */
import { expect, it, vi } from 'vitest';
import { EventCode } from '../../../../../codec/EventCode';
import { quietConsole } from '../../../../../tests/kit/scenes/sceneScript';
import {
  heard,
  interpreter,
  record,
  say,
  scriptOwner,
  wait,
} from '../../../../../tests/kit/scenes/scriptOwner';
import type { ScriptRecord } from '../../../../engine/corePack/file/systemDocument';
import { ComponentTypeEnum } from '../../../interface/CultivateInterface';
import { SystemErrorWatch } from '../../../tool/error/SystemErrorWatch';
import type { BaseEventManagerT } from '../../BaseEventManagerT';
import { eventsOf } from '../../EventLib';
import { PublicEventManager } from '../../PublicEventManager';
import { CallBackInterface } from './CallBackInterface';
import { CallShopwinlEventList } from './CallShopwinlEventList';

const { CALL_SHOPWIN_EVENT_LIST, CALL_BACK_INTERFACE } = EventCode;
/**
 * The two events under test, given to the scene's owner with the codes that its records use.
 */
const ROWS = [
  { code: CALL_SHOPWIN_EVENT_LIST, evt: CallShopwinlEventList },
  { code: CALL_BACK_INTERFACE, evt: CallBackInterface },
];
const ask = (shopwinAlias: string, id: unknown) => record(CALL_SHOPWIN_EVENT_LIST, { shopwinAlias, id });
const callBack = (id: number) => record(CALL_BACK_INTERFACE, { id });

/** The showcase "shelf" in a scene, beside the picture "lamp". */
const SHELF = [
  { id: 1, eventsName: 'sell', sell: [say('sell'), callBack(7), say('thanks')] },
  { id: 2, eventsName: 'look', look: [callBack(8), callBack(9), say('look')] },
];
/**
 * The wait between the two words makes the callback a list that can pause, which "thanks" must
 * still come after.
 */
const SCENE = [{ id: 1, eventsName: 'pay', pay: [say('pay'), wait(0), say('paid')] }];

it.each<[string, ScriptRecord[], string]>([
  ['a public list, which calls the scene back', [ask('shelf', '1')], 'sell pay paid thanks end'],
  ['callbacks that lead nowhere', [ask('shelf', 2)], 'look end'],
  ['a list that the showcase lacks', [ask('shelf', 3)], 'end'],
  ['no showcase', [ask('lamp', 1), ask('door', 1)], 'end'],
  ['a callback from the scene itself', [callBack(7)], 'end'],
])('a scene calls %s', (_what, scripts, said) => {
  const error = quietConsole('error');
  const missing = vi.spyOn(SystemErrorWatch.instance, 'show');
  const scene = scriptOwner(SCENE, ROWS);
  const taps = interpreter(scene);
  const publicEvents = new PublicEventManager();
  publicEvents.setEventLib(SHELF);
  // The showcase inherits from the scene and adds its own members. The callback event tells the
  // two apart by getInterfaceEventNameById, which the plain scene lacks.
  const shelf = Object.assign(Object.create(scene), {
    $type: ComponentTypeEnum.SHOPWIN,
    callPublicEventLib: (caller: BaseEventManagerT, id: number) =>
      publicEvents.callPublicEventListById(caller, id),
    // Id 7 leads to a list of the scene, 8 to a name that the scene doesn't have, and 9 to no name
    // at all.
    getInterfaceEventNameById: (id: number) => ({ 7: 'pay', 8: 'gone' })[id] ?? null,
    sceneManager: {
      runPublicEvents(caller: BaseEventManagerT, name: string) {
        taps.callPublickFunc(caller, eventsOf(scene.getEvent(name)), name);
        // Updates at once, so that the list called back runs within this same call.
        taps.onUpdate();
      },
    },
  });
  publicEvents.init(shelf);
  // "lamp" is a widget of another type, and "door" is no widget at all; both must let the script
  // go on.
  const widgets: Record<string, unknown> = { shelf, lamp: { $type: ComponentTypeEnum.IMGVIEW } };
  Object.assign(scene, { view: { getTargetByName: (name: string) => widgets[name] } });

  const manager = interpreter(scene);
  // The added "end" is heard only if the script gets control back after its calls.
  manager.onInitData([...scripts, say('end')], 0, 'init');
  // The showcase's lists move on first, so that the calling script can go on in the update after
  // it.
  publicEvents.onUpdate();
  manager.onUpdate();
  expect(heard.join(' ')).toBe(said);
  // Of the rows, just the one that asks for list 3 is reported as missing; a callback without a
  // target is not.
  expect(missing).toHaveBeenCalledTimes(said === 'end' && scripts[0].cmd_event.argv.id === 3 ? 1 : 0);
  missing.mockRestore();
  error.mockRestore();
});
