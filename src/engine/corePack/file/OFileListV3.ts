import { Dictionary } from '../../../lib/Dictionary';
import {
  type BaseItem,
  BubbleImageItem,
  FileAudioItem,
  type FileEntry,
  FileImageItem,
  FileLogicAudioItem,
  FileLogicItem,
  FileRoleItem,
} from './fileItems';

type Table = Dictionary<BaseItem | null>;

interface Kind {
  /** Tried on the key in lower case. */
  test: RegExp;
  table: keyof OFileListV3['tables'];
  Item: new (entry: FileEntry) => BaseItem;
}

/** The first kind that fits a key is its kind: some keys hold the words of several. */
const KINDS: readonly Kind[] = [
  { test: /^bgmusic_\/audio/, table: 'loginAudio', Item: FileLogicAudioItem },
  { test: /^logic/, table: 'logicImg', Item: FileLogicItem },
  { test: /bgimg|bganimation/, table: 'bgImg', Item: FileImageItem },
  { test: /fgimg/, table: 'bgImg', Item: FileImageItem },
  { test: /roleimg/, table: 'roleImg', Item: FileRoleItem },
  { test: /cg/, table: 'cg', Item: FileImageItem },
  { test: /imglook/, table: 'imgLook', Item: FileImageItem },
  { test: /bgmusic/, table: 'bgMusic', Item: FileAudioItem },
  { test: /bgeffect/, table: 'bgEffect', Item: FileAudioItem },
  { test: /bgvoice/, table: 'bgVoice', Item: FileAudioItem },
  { test: /bubbleexp/, table: 'bubbleImg', Item: BubbleImageItem },
];

/** The work's pictures and sounds by resource key, a table for each kind. */
export class OFileListV3 {
  readonly tables = {
    bgImg: new Dictionary() as Table,
    roleImg: new Dictionary() as Table,
    cg: new Dictionary() as Table,
    imgLook: new Dictionary() as Table,
    bgMusic: new Dictionary() as Table,
    bgEffect: new Dictionary() as Table,
    bgVoice: new Dictionary() as Table,
    bubbleImg: new Dictionary() as Table,
    logicImg: new Dictionary() as Table,
    loginAudio: new Dictionary() as Table,
  };

  /** Takes an entry under its key as it is written; a key of no known kind is dropped. */
  addItem(key: string, entry?: FileEntry | null): void {
    const kind = this._kindOf(key);
    if (kind) this.tables[kind.table].insert(key, entry ? new kind.Item(entry) : null);
  }

  getItem(key: string): BaseItem | null {
    const kind = this._kindOf(key);
    return (kind && this.tables[kind.table].getValue(key)) ?? null;
  }

  /** The file's address; the empty text for a key that isn't there. */
  getSrc(key: string, mood?: number | string | null, size?: string): string {
    return this.getItem(key)?.getSrc(key, mood, size) ?? '';
  }

  /** Where a sound lies by now whose address ends with the path of a file here; the longest one is its own. */
  findSound(address: string): string | undefined {
    const { bgMusic, bgEffect, bgVoice } = this.tables;
    const sounds = [bgMusic, bgEffect, bgVoice].flatMap(({ values }) => values.filter(item => item !== null));
    // Paths of the desktop editor begin with a stroke.
    const isThis = ({ imageInfoUrl: path }: BaseItem) =>
      path !== '' && address.endsWith(`/${path.replace(/^\//, '')}`);
    const [found] = sounds
      .filter(isThis)
      .sort((one, other) => other.imageInfoUrl.length - one.imageInfoUrl.length);
    return found?.getSrc();
  }

  dispose(): void {
    for (const table of Object.values(this.tables)) table.dispose();
  }

  private _kindOf(key: string): Kind | undefined {
    const name = String(key).toLowerCase();
    if (name === '-1') console.error('[OFileListV3] getD(key,item) key不能为-1');
    return KINDS.find(({ test }) => test.test(name));
  }
}
