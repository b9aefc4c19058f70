import { ScriptCode } from '../../../../../../codec/ScriptCode';
import { Dictionary } from '../../../../../lib/Dictionary';
import type { CmdSquecence } from '../../../createScript/CmdSquecence';
import type { LinkBase } from '../../../createScript/LinkBase';
import { BaseDataStore } from '../../../data/BaseDataStore';
import type { ConditionHolder } from '../../cmdEvent/operations';
import type { ShowText } from '../../cmdEvent/ShowText';
import { isTrueResult, VarCompare } from '../../cmdEvent/VarCompare';

/** What texts take up of the story's values. */
const VALUE_CODES = /#(?:[vxq]|sys)[[{]/i;

type StoreForm = Parameters<BaseDataStore['restore']>[0];

/**
 * Walks back through the messages of earlier chapters, from the newest to the oldest, on the branches that the reader's
 * values lead to.
 */
export class ChatHistoryMgr {
  /** What the story knew before this chapter. */
  readonly dataStore = new BaseDataStore();
  /** The node that was handed out last. */
  lastSeq: CmdSquecence | null = null;
  private readonly _linkDic = new Dictionary<LinkBase>();
  private readonly _sqList = new Dictionary<CmdSquecence>();
  /** The conditions of the branch that is being decided. */
  private _test: VarCompare | null = null;

  /** `firstId` is that of the chapter with which the core begins: it may go on with others. */
  constructor(
    values: StoreForm,
    private readonly _firstId: string,
  ) {
    this.dataStore.restore(values);
  }

  get hasHistory(): boolean {
    return this._linkDic.keys.length > 0;
  }

  /** Whether it depends on the story's values what the messages say, or which of them there are. */
  get asksForValues(): boolean {
    return this._sqList.values.some(({ core }) => {
      const { code, argv, roleImageName = '' } = (core?.[0] ?? {}) as Partial<ShowText>;
      return code === ScriptCode.COMPARE_IF || VALUE_CODES.test(argv?.text + roleImageName);
    });
  }

  init(): void {
    this._linkDic.dispose();
    this._sqList.dispose();
    this.lastSeq = null;
  }

  addLink(sid: string, link: LinkBase): void {
    this._linkDic.insert(sid, link);
  }

  addSeq(sid: string, node: CmdSquecence): void {
    this._sqList.insert(sid, node);
  }

  getCmd(sid: string): CmdSquecence | null {
    return this._sqList.getValue(sid) ?? null;
  }

  /** The last message of an option; null when it has none. */
  getChildFirstCmd(sid: string, option: number): CmdSquecence | null {
    const last = this._linkDic.getValue(sid)?.child[option]?.[0];
    return last ? this.getCmd(last.s_id) : null;
  }

  /** The message before the last one; null when there is none. The caller makes it the last one. */
  async getNextCmd(): Promise<CmdSquecence | null> {
    let node = this._nodeBefore(this.lastSeq?.s_id ?? this._firstId);
    while (node?.core?.[0].code === ScriptCode.COMPARE_IF) {
      const option = (await this._isMet(node)) ? 0 : 1;
      node = this.getChildFirstCmd(node.s_id, option) ?? this._nodeBefore(node.s_id);
    }
    return node;
  }

  /** One frame of a decision under way. */
  update(): void {
    this._test?.update();
  }

  dispose(): void {
    this._test = null;
    for (const node of this._sqList.values) node.dispose();
    this.init();
  }

  private _nodeBefore(sid: string): CmdSquecence | null {
    const before = this._linkDic.getValue(sid)?.next_s_id;
    return before ? this.getCmd(before) : null;
  }

  /** Only the first option has conditions. */
  private async _isMet(branch: CmdSquecence): Promise<boolean> {
    const options: ConditionHolder[] = branch.core![0].argv.data ?? [];
    const test = new VarCompare(options[0] ?? {}, null);
    this._test = test;
    const result = await test.init(this.dataStore).catch(() => undefined);
    if (this._test === test) this._test = null;
    return isTrueResult(result);
  }
}
