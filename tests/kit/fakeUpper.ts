import { type Upper, upper } from '../../src/engine/upper';

/** Methods may ask for less and answer less than those that they stand for. */
type Fake<T> = T extends (...values: infer Values) => unknown
  ? { answer(...values: Values): unknown }['answer']
  : T extends object
    ? { [Member in keyof T]?: Fake<T[Member]> }
    : T;

/** An object with these members, then those of another one, and any other method that is asked for: it does nothing. */
function quiet(members: object = {}, others: object = {}): object {
  return new Proxy(members, {
    get(target, name) {
      // What is awaited is asked for `then`.
      if (name in target || typeof name === 'symbol' || name === 'then') return Reflect.get(target, name);
      return name in others ? Reflect.get(others, name) : () => undefined;
    },
  });
}

/** What bring-up puts into the late table, without a voice of its own. */
const bystanders = {
  projectMgr: quiet({ wIndex: '', isAlone: false }),
  utils: quiet(),
  publicWatch: { observe: quiet() },
  scriptDataMgr: quiet({ CURRENT_PLAT: 0, PLAT_SUPERVIEW: 1, PLAT_CLIENTPREVIEW: 2, SYS_PLAT: 0, PLAT: 0 }),
  resMgr: quiet({ canvas: null }),
  preloadAssets: quiet(),
  skipReadData: quiet(),
  gloablData: quiet({
    _wayKey: null,
    _allDataStore: [],
    addChapterDetial: (_ids: string[], done: () => void) => done(),
  }),
  replayViewData: quiet({ replayList: [], lastNameWord: { name: '', word: '' } }),
  saveLoad: quiet({ getScreenShot: async () => '' }),
  roleStoreRestoreData: quiet(),
  coreMgrFun: quiet({ getStatus: () => 'running', loadCultivateData: (done: () => void) => done() }),
  imageLayer: class {
    dispose(): void {}
  },
  systemInterface: quiet(),
  dataOperator: quiet(),
  termModel: quiet({ lockedTermArr: [] }),
  audioMgr: quiet(),
  shakeTool: quiet({ isWait: false }),
  emotionFactory: { instance: quiet() },
  halfCoreStatic: quiet(),
  endView: class {},
};

/**
 * Puts stand-ins of higher layers' objects in their place, each with the members that a test needs. Without one the
 * place is as it was before.
 */
export function fakeUpper(fakes: { [Name in keyof Upper]?: Fake<Upper[Name]> }): void {
  for (const [name, fake] of Object.entries(fakes)) {
    const bystander = bystanders[name as keyof typeof bystanders];
    const isPart = bystander && typeof fake === 'object' && fake;
    Object.assign(upper, { [name]: isPart ? quiet(fake, bystander) : (fake ?? bystander) });
  }
}

/** As a module that is tested alone finds it: the layers above are there, and they do nothing. */
export function clearUpper(): void {
  for (const name of Object.keys(upper)) delete upper[name as keyof Upper];
  Object.assign(upper, bystanders);
}
