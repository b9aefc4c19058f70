import { afterEach, expect, it, vi } from 'vitest';
import { MemoryStore } from '../../host/node/MemoryStore';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { Author } from '../../tests/stories/Author';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { DGameVariables } from '../saves/DGameVariables';
import { saveOther } from '../saves/saveOther';
import { Account } from './Account';
import type { CloudAnswer } from './CloudProxy';

const GUEST = 0;
const READERS = [1, 2];
const EVENINGS = 5;
const DEEDS = 8;

afterEach(() => vi.unstubAllGlobals());

/** One after another they read on two devices, with a cloud that's slow, answers twice, or not at all. */
class Household {
  readonly devices = [new MemoryStore(), new MemoryStore()];
  /** The endings that each reader has reached, and guests by their devices. */
  readonly reached = new Map(READERS.map(uid => [uid, new Set<number>()]));
  private readonly _guests = this.devices.map(() => new Set<number>());
  private readonly _cloud = new Map<number, string>();
  private readonly _chance: Author;
  private _endings = 0;
  private _who = GUEST;
  private _isDown = false;

  constructor(seed: number) {
    this._chance = new Author(seed);
  }

  /** Answers what the reader knows at the end. */
  async evening(device: number, who: number, deeds: number): Promise<number[]> {
    this._who = who;
    const stage = await openStage({ store: this.devices[device] });
    const values = this._begin(stage, deeds === 0);
    for (let deed = 0; deed < deeds; deed++) {
      const what = this._chance.below(5);
      if (what < 2) this._reach(values, device);
      else if (what === 2) this._change(device);
      else if (what === 3) this._isDown = !this._isDown;
      else await stage.wait(this._chance.below(5) * 100);
    }
    if (this._chance.below(2)) values.flushExData();
    await stage.wait(1000);
    this._isDown = false;
    stage.close();
    return Array.from({ length: this._endings }, (_, id) => id).filter(id => values.getVar(id));
  }

  private _begin(stage: Stage, isQuick: boolean): DGameVariables {
    const later = (answer: () => void) =>
      isQuick ? answer() : host.SAL_setTimeout(answer, this._chance.below(4) * 200);
    const uid = () => GloableData.getInstance().userData.uid;
    const cloudProxy = {
      downSaveExData: (_: string, callback: (answer: CloudAnswer) => void, failed?: () => void) => {
        const answer = { status: 1, data: this._cloud.get(uid()) };
        const twice = () => {
          callback(answer);
          callback(answer);
        };
        later(this._isDown ? () => failed?.() : twice);
      },
      upSaveExData: (_: string, text: string, callback: (answer: CloudAnswer) => void) => {
        if (this._isDown) return;
        this._cloud.set(uid(), text);
        later(() => callback({ status: 1 }));
      },
    };
    vi.stubGlobal('SAL_getUserData', () => ({ uid: this._who, isLogin: this._who > 0, token: '' }));
    bareGame(stage, { System: { SaveData: { max: 1 } }, rt: { guid: 'work', cloudProxy } });
    const nobody = () => {};
    const { system, ...tv } = rt.tv;
    Object.assign(rt, {
      tv: null,
      account: new Account(),
      operationFrame: { loadShot: nobody },
      serverAjax: { getAddictionPreventionTime: nobody },
    });
    rt.account.refreshUserData();
    rt.account.refreshGameInfo();
    const varsEx = new DGameVariables(1);
    const scene = { kind: 'SGame' };
    const own = { system: { ...system, varsEx, other: new saveOther() }, scene, countFlowers: nobody };
    Object.assign(rt, { tv: { ...tv, ...own } });
    varsEx.loadExData();
    return varsEx;
  }

  private _reach(values: DGameVariables, device: number): void {
    const ending = this._endings++;
    values.setVar(ending, 1);
    values.saveExData();
    (this.reached.get(this._who) ?? this._guests[device]).add(ending);
  }

  private _change(device: number): void {
    this._who = this._chance.below(READERS.length + 1);
    if (!rt.account.refreshUserData() || this._who === GUEST) return;
    for (const ending of this._guests[device]) this.reached.get(this._who)?.add(ending);
    this._guests[device].clear();
  }
}

it.each([1, 2, 3, 4, 5, 6])(
  'whoever reads in household %i, in the end each knows all his endings everywhere',
  async seed => {
    const house = new Household(seed);
    const chance = new Author(seed);
    for (let evening = 0; evening < EVENINGS; evening++)
      await house.evening(chance.below(2), chance.below(3), DEEDS);
    const everywhere = house.devices.flatMap((_, device) => READERS.map(uid => [device, uid] as const));
    // What a device alone has known is in the cloud after this.
    for (const [device, uid] of everywhere) await house.evening(device, uid, 0);
    for (const [device, uid] of everywhere) {
      expect([device, uid, await house.evening(device, uid, 0)]).toEqual([
        device,
        uid,
        [...house.reached.get(uid)!].sort((a, b) => a - b),
      ]);
    }
  },
);
