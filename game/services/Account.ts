import { MD5 } from '../../codec/md5';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { type HostUser, host } from '../runtime/host';
import { keepText, storedText } from '../runtime/keepText';
import { getAddictionTime } from '../runtime/playTime';
import { Reader } from '../runtime/Reader';
import { sceneOf, shopOf } from '../runtime/scenes';
import { refreshAccount } from '../shop/books';
import { changeFileData } from './changeFileData';

/** Whose token the app gave last, for starts that can't ask: "digest of the token|id". */
const TOKEN_OWNER = 'tokenOwner';

const digestOf = (token: string) => MD5(token, 32);

/**
 * Who reads. Saves, albums, goods and the values that outlive a playthrough are kept for readers: what follows for all
 * of them when another one comes, follows here.
 */
export class Account {
  private _tokenOwner = storedText(TOKEN_OWNER);

  /** Looks whom the app has logged in now; answers whether it's somebody else, or the same whose id has been found. */
  refreshUserData(): boolean {
    const data = GloableData.getInstance();
    const userData = host.SAL_getUserData();
    const reader = this._readerOf(userData);
    userData.uid = reader.uid;
    const isAnother = reader !== data.reader;
    const { uid = 0 } = data.userData;
    const isSame = !isAnother && reader.uid === uid;
    // Whoever was here before keeps what he has changed.
    if (!isSame) rt.tv?.system?.varsEx.flushExData();
    Object.assign(data, { userData, reader });
    if (isSame) return false;
    const { savekey } = data;
    this.refreshGameInfo();
    if (rt.tv?.system) this.bringThings(savekey);
    if (rt.tv && isAnother && (reader.isKnown || reader.token)) {
      getAddictionTime();
      rt.countServer.gamePlayTime();
    }
    return true;
  }

  private _readerOf({ uid, token }: HostUser): Reader {
    const [digest, id] = this._tokenOwner.split('|');
    const isKnown = Number(uid) > 0;
    const reader = new Reader(!isKnown && digest === digestOf(token) ? Number(id) : uid, token);
    const isHe = (other: Reader) =>
      reader.isKnown ? other.uid === reader.uid : !other.isKnown && other.token === token;
    const { readers } = GloableData.getInstance();
    const known = readers.find(isHe);
    if (!known) readers.push(reader);
    return known ?? reader;
  }

  /** A service has told who holds a token: he does as long as the app gives it. */
  takeTokenOwner(token: string, uid: number): void {
    this._tokenOwner = `${digestOf(token)}|${uid}`;
    keepText(TOKEN_OWNER, this._tokenOwner);
    for (const reader of GloableData.getInstance().readers)
      if (!reader.isKnown && reader.token === token) reader.uid = uid;
    this.refreshUserData();
  }

  /** What the app says of the work; once that is known, the reader's things have their key. */
  refreshGameInfo(): void {
    const data = GloableData.getInstance();
    data.gameInfo = host.SAL_getGameInfo();
    data.savekey = `save${rt.guid}${data.userData.uid || 0}`;
  }

  /** All that is kept for the reader comes, and what a guest has with it; whoever shows some of it is told. */
  bringThings(savekeyBefore = GloableData.getInstance().savekey): void {
    const { tv, operationFrame } = rt;
    const { varsEx, other } = tv.system;
    const data = GloableData.getInstance();
    const { savekey } = data;
    const ifStillHere = (goOn: () => void) => () => {
      if (rt.tv === tv && data.savekey === savekey) goOn();
    };
    varsEx.clearData();
    const showBalance = ifStillHere(() => this._refreshBalance());
    const take = ifStillHere(() => {
      varsEx.loadExData(showBalance, showBalance);
      operationFrame.loadShot();
      if (savekey !== savekeyBefore) tv.scene.readerChanged?.();
    });
    // What is being added to the last reader's albums is there then.
    other.loadData(
      ifStillHere(() => changeFileData(take)),
      savekeyBefore,
    );
  }

  /** A shop shows more of the reader than his flowers. */
  private _refreshBalance(): void {
    if (shopOf(rt.tv.scene)) refreshAccount();
    else rt.tv.countFlowers(() => this.refreshCurScene());
  }

  /** Shows the reader's flowers and values as they are now, where the present scene has some. */
  refreshCurScene(): void {
    const scene = rt.tv?.scene;
    shopOf(scene)?.resetFlowerNumberText();
    const screen = sceneOf(scene, 'SCUI');
    if (!screen || screen.isLeaving) return;
    const { CUIFromIndex } = rt.tv;
    screen.dispose(true);
    screen.Build(CUIFromIndex);
  }
}
