/** No branch node, no target. */
export const NONE = -1;

/** A segment of the story, as the editor cuts it: it ends where the story branches. */
export interface PlotNode {
  /** From 1 on; branches name their target by it. */
  no: number | string;
  /** The node at which the story branches; -1 where it just goes on. */
  s_id: string | number;
  chapter_id: string;
  /** In the order of the options. Without any the film of the story ends here. */
  sub_branch: { choice_jump_no: number | string }[];
  sroty_info: {
    story_name: string;
    start_s_id: string;
    end_s_id: string;
  };
  /** The branches that have been taken, in order. */
  selectIndex?: number[];
}

/** Editors leave empty places in the list. */
export type PlotList = (PlotNode | null | undefined)[];

/** The editor's word to start, pause or end a recording. */
export interface RecordMessage {
  target?: {
    status?: string;
    /** The one plot node to record. */
    no?: number | string;
    /** The plot node to start from. */
    startOn?: number | string;
    /** What is to be filmed; the recorder knows the unit. */
    recordX?: number | string;
    recordY?: number | string;
    recordW?: number | string;
    recordH?: number | string;
  };
  data?: PlotList;
}

/** Whether the story can go on in several ways: the recording comes back here for each of them. */
export function isFork({ s_id, sub_branch }: PlotNode): boolean {
  return Number(s_id) !== NONE && sub_branch.length > 1;
}

/** The place of the first node with this number; numbers may come as texts. */
export function nodeByNumber(list: PlotList, no: number | string): PlotNode | undefined {
  return list.find(node => node && Number(node.no) === Number(no)) ?? undefined;
}
