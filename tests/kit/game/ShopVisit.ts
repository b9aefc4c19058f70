/**
 * Visits the shop of a work of the older player, against a platform that keeps what readers pay and own. Unlike in
 * GameReader.ts the player's modules are the test's own, which can look into them.
 *
 *   const visit = await ShopVisit.open(game, { uid: 7 });  // stands in the open shop
 *   await visit.tapText('灯油');
 */
import '../../../game/Main';
import { base64Encode } from '../../../codec/base64';
import { rt } from '../../../game/runtime/globals';
import { host } from '../../../game/runtime/host';
import { WebUserChangeData } from '../../../game/runtime/hostCallbacks';
import { leaveScene, scenes, shopOf } from '../../../game/runtime/scenes';
import { exitGame } from '../../../game/runtime/start';
import { services } from '../../../game/services/addresses';
import type { Device } from '../../../host/Machine';
import { settings } from '../../../platform/settings';
import { play } from '../../../web/game/player';
import type { Game } from '../../../works/writer/game/Game';
import type { Stage } from '../Stage';
import { findPicture, type GameOptions, openStageForGame, tapPicture, tapText } from './GameReader';

const CONFIRM = 'Graphics/Button/plain-confirm.svg';
/** Milliseconds; a shop waits nearly as long for an answer. */
const PATIENCE = 20_000;

export interface VisitOptions extends GameOptions {
  /** Who is logged in; 0 for a guest. */
  uid?: number;
  /** "android" or "ios" on phones. */
  platform?: string;
}

export class ShopVisit {
  /** Who logs in when he's asked to; 0 for somebody who gives it up. */
  nextReader = 7;
  logins = 0;
  topUps = 0;
  readonly stage!: Stage;
  private _flowers = 0;

  private constructor(
    public uid: number,
    private readonly _platform: string,
    private readonly _game: Game,
  ) {}

  static async open(
    game: Game,
    { uid = 7, platform = 'h5', ...options }: VisitOptions = {},
  ): Promise<ShopVisit> {
    const visit = new ShopVisit(uid, platform, game);
    const stage = await openStageForGame(game, {
      ...options,
      device: { ...visit._device, ...options.device },
    });
    Object.assign(visit, { stage });
    await visit._countFlowers();
    play(settings.games[game.index]);
    await stage.until(() => rt.tv.scene.kind === 'STitle');
    await visit.enter();
    return visit;
  }

  /** Opens the shop, and waits until it has all that it shows. */
  async enter(): Promise<void> {
    leaveScene(rt.tv.scene);
    rt.tv.scene = rt.tv.gameNewMall ? new scenes.SGameNewMall() : new scenes.SGameMall();
    await this.settled();
  }

  /** Taps the button of goods by their name. */
  async buy(name: string): Promise<void> {
    const cell = shopOf(rt.tv.scene)!.mallItems.find(each => each.itemData.itemName === name);
    const { x, y, width, height, visible } = cell!.btnBuy!;
    if (!visible) throw new Error(`"${name}" can't be bought`);
    await this.stage.tap(x + width / 2, y + height / 2);
  }

  tapText = (text: string): Promise<void> => tapText(this.stage, text);

  tapPicture = (path: string): Promise<void> =>
    tapPicture(this.stage, settings.games[this._game.index], path);

  /** Whether the shop waits for a yes. */
  seesConfirm = () => findPicture(this.stage, settings.games[this._game.index], CONFIRM) !== undefined;

  /** The page has another reader, and tells the player. */
  async changeReader(uid: number): Promise<void> {
    this.uid = uid;
    WebUserChangeData();
    await this.stage.wait(100);
    await this.settled();
  }

  /** The same reader buys one of the goods in another tab; answers the platform's status. */
  buyElsewhere(id: number): Promise<number> {
    const fields = { gindex: this._game.index, goods_id: id, buy_num: 1, token: this._token };
    const address = `http://${services.mainSite}/PropShop/engine/v2/PropOrder/createBuyOrder`;
    return new Promise(answered =>
      host.SAL_request(
        address,
        'get',
        'json',
        (_status, answer) => answered((answer as { status: number }).status),
        fields,
      ),
    );
  }

  async settled(): Promise<void> {
    await this.stage.until(() => !rt.tv.scene.waits && !rt.sLoading!.loading, PATIENCE);
  }

  close(): void {
    exitGame();
    this.stage.close();
  }

  private get _token(): string {
    return this.uid ? base64Encode(`${this.uid}:reader`) : '';
  }

  private get _device(): Device {
    return {
      user: () => ({
        uid: this.uid,
        isLogin: this.uid > 0,
        token: this._token,
        platform: this._platform,
        haveFlower: this._flowers,
      }),
      login: () => {
        this.logins++;
        this.uid = this.nextReader;
      },
      refreshFlowers: () => this._countFlowers(),
      topUp: () => {
        this.topUps++;
      },
    };
  }

  private _countFlowers(): Promise<void> {
    const address = `http://${services.mainSite}/game/purse.json?token=${encodeURIComponent(this._token)}`;
    return new Promise(counted =>
      host.SAL_request(address, 'get', 'json', (_status, answer) => {
        this._flowers = (answer as { data: { haveFlower: number } }).data.haveFlower;
        counted();
      }),
    );
  }
}
