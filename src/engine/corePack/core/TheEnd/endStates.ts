/** How a reading can end: whether the work is complete, whether it has endings, and which of them was reached. */
export const EndState = {
  UPDATEING_NO_END: 0,
  UPDATEING_HAVE_END_NO_COMPLETE: 1,
  UPDATEING_HAVE_END_COMPLETE_GOOD: 2,
  UPDATEING_HAVE_END_COMPLETE_BAD: 3,
  UPDATEING_HAVE_END_COMPLETE_DEAD: 4,
  UPDATEING_HAVE_END_COMPLETE_NORMAL: 5,
  UPDATEING_HAVE_END_COMPLETE_ROLE: 6,
  ENDED_NO_END: 7,
  ENDED_HAVE_END_COMPLETE_GOOD: 8,
  ENDED_HAVE_END_COMPLETE_BAD: 9,
  ENDED_HAVE_END_COMPLETE_DEAD: 10,
  ENDED_HAVE_END_COMPLETE_NORMAL: 11,
  ENDED_HAVE_END_COMPLETE_ROLE: 12,
  ENDED_HAVE_END_NO_COMPLETE: 13,
} as const;

/** What the ending pages say of a state. */
export interface EndInfo {
  /** One of `EndState`. */
  id: number;
  title: string;
  /** Names the state's group, for people who look into a report. */
  status: string;
  tips: string;
  /** Only of endings that were reached. */
  endType?: string;
}

const UPDATING = '【更新中】';
const ENDED = '【完结/部分完结/精修中】';
const EXPLORE = '继续阅读，探索更多精彩结局';

const reached = (id: number, work: string, endType: string): EndInfo => ({
  id,
  title: '达成结局',
  status: `${work}【有结局】【达成结局】`,
  tips: '',
  endType,
});

export const endInfos: readonly EndInfo[] = [
  {
    id: EndState.UPDATEING_NO_END,
    title: '未完待续',
    status: `${UPDATING}【无结局】`,
    tips: '收藏作品，作品更新实时追',
  },
  {
    id: EndState.UPDATEING_HAVE_END_NO_COMPLETE,
    title: '未达成结局',
    status: `${UPDATING}【有结局】【没达成结局】`,
    tips: EXPLORE,
  },
  reached(EndState.UPDATEING_HAVE_END_COMPLETE_GOOD, UPDATING, '好结局'),
  reached(EndState.UPDATEING_HAVE_END_COMPLETE_BAD, UPDATING, '坏结局'),
  reached(EndState.UPDATEING_HAVE_END_COMPLETE_DEAD, UPDATING, '死亡结局'),
  reached(EndState.UPDATEING_HAVE_END_COMPLETE_NORMAL, UPDATING, '普通结局'),
  reached(EndState.UPDATEING_HAVE_END_COMPLETE_ROLE, UPDATING, '角色结局'),
  {
    id: EndState.ENDED_NO_END,
    title: '已读完',
    status: `${ENDED}【无结局】`,
    tips: '这么棒的作品，快跟小伙伴们一起分享吧！',
  },
  reached(EndState.ENDED_HAVE_END_COMPLETE_GOOD, ENDED, '好结局'),
  reached(EndState.ENDED_HAVE_END_COMPLETE_BAD, ENDED, '坏结局'),
  reached(EndState.ENDED_HAVE_END_COMPLETE_DEAD, ENDED, '死亡结局'),
  reached(EndState.ENDED_HAVE_END_COMPLETE_NORMAL, ENDED, '普通结局'),
  reached(EndState.ENDED_HAVE_END_COMPLETE_ROLE, ENDED, '角色结局'),
  {
    id: EndState.ENDED_HAVE_END_NO_COMPLETE,
    title: '未达成结局',
    status: `${ENDED}【有结局】【未达成结局】`,
    tips: EXPLORE,
  },
];

/** The states of reached endings, by the chapter's `end_type`: 0 normal, 1 good, 2 bad, 3 role, 4 death. */
export const REACHED_UPDATING: readonly number[] = [
  EndState.UPDATEING_HAVE_END_COMPLETE_NORMAL,
  EndState.UPDATEING_HAVE_END_COMPLETE_GOOD,
  EndState.UPDATEING_HAVE_END_COMPLETE_BAD,
  EndState.UPDATEING_HAVE_END_COMPLETE_ROLE,
  EndState.UPDATEING_HAVE_END_COMPLETE_DEAD,
];

export const REACHED_ENDED: readonly number[] = [
  EndState.ENDED_HAVE_END_COMPLETE_NORMAL,
  EndState.ENDED_HAVE_END_COMPLETE_GOOD,
  EndState.ENDED_HAVE_END_COMPLETE_BAD,
  EndState.ENDED_HAVE_END_COMPLETE_ROLE,
  EndState.ENDED_HAVE_END_COMPLETE_DEAD,
];
