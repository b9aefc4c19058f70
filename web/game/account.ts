import { base64Encode } from '../../codec/base64';
import type { Device } from '../../host/Machine';
import { readerStore } from '../ReaderStore';
import { askReader } from './askReader';
import { player } from './player';

const READER = 'reader';
const PURSE = './purse.json';

/** Numbers of readers on this machine; one name has the same each time. */
const READERS = 1_000_000;

const WHO = {
  title: '怎么称呼你？',
  text: '鲜花、买下的东西和云存档，\n都记在这个名字下。',
  yes: '确定',
  no: '取消',
};
const FLOWERS = { title: '要一千朵鲜花吗？', text: '这里的鲜花不要钱。', yes: '收下', no: '不用了' };

const NO_FLOWERS = { haveFlower: 0, totalFlower: 0 };
let flowers = NO_FLOWERS;

/** Who reads until the page is closed, where it can't keep a name. */
let visitor: string | undefined;

const name = () => visitor ?? readerStore.get(READER) ?? '';

function keepName(reader: string): void {
  visitor = undefined;
  try {
    readerStore.set(READER, reader);
  } catch {
    visitor = reader;
  }
}

/** The local platform knows no passwords: whoever says a name is its reader. */
function numberOf(reader: string): number {
  let number = 0;
  for (const letter of reader) number = (number * 31 + letter.codePointAt(0)!) % READERS;
  return number + 1;
}

const token = () => name() && base64Encode(`${numberOf(name())}:${encodeURIComponent(name())}`);

async function askPurse(method: 'GET' | 'POST'): Promise<void> {
  if (!name()) return;
  const reply = await fetch(`${PURSE}?token=${encodeURIComponent(token())}`, { method });
  flowers = (await reply.json()).data;
}

/** Brings the reader of the last visit back; one whose purse can't be had reads without flowers. */
export const openAccount = () => askPurse('GET').catch(() => {});

/** The player looks at the new reader once the app's answer has reached it. */
const afterAnswer = (tell: () => void) => setTimeout(tell);

async function login(): Promise<void> {
  const reader = (await askReader({ ...WHO, name: name() }))?.trim();
  if (!reader || reader === name()) return;
  keepName(reader);
  flowers = NO_FLOWERS;
  await openAccount();
  afterAnswer(() => player.WebUserChangeData());
}

/** A reader's account on the local platform, which the person at the page opens by a name. */
export const account: Device = {
  user: () => ({
    uid: name() ? numberOf(name()) : 0,
    isLogin: name() !== '',
    token: token(),
    userName: name(),
    ...flowers,
  }),
  login,
  // Readers change there.
  openMenu: login,
  refreshFlowers: () => askPurse('GET'),
  topUp: async () => {
    if ((await askReader(FLOWERS)) === undefined) return;
    await askPurse('POST');
    afterAnswer(() => player.clientRefreshFlower());
  },
};
