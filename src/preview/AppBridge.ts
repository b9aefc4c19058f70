import { HTTPURL } from '../engine/config/HTTPURL';
import { ProjectMgr } from '../engine/corePack/data/ProjectMgr';
import { UserMgr } from '../engine/corePack/data/UserMgr';
import { NqCommon, type ShareEnding } from '../engine/sal/NqCommon';
import { upper } from '../engine/upper';
import { UtilFun } from '../engine/utils/UtilFun';
import { Utils } from '../engine/utils/Utils';
import type { ShareRecord } from './appObjects';
import { PlatformBridge } from './PlatformBridge';
import { takeLogin } from './takeLogin';

/** The ending page that shows the share card. */
const SHARE_VIEW = 1003;
/** Where a share comes from, as the apps count: the picture of an ending. */
const ENDING_PICTURE = 2;

interface CollectionReply {
  data?: {
    /** The reader's likes of the work. */
    praise_num?: number;
    is_collection?: boolean | number;
  };
}

/** What both apps have in common: the reader's like and favourite state, the login and the ending card. */
export abstract class AppBridge extends PlatformBridge {
  /** Asks the server whether the reader likes and keeps the work. */
  getLikeFav(): void {
    if (!Utils.isLogin()) return;
    const { userId } = UserMgr;
    const { wIndex } = ProjectMgr;
    const form = { token: UserMgr.token, opusId: wIndex };
    UtilFun.request(
      HTTPURL.IS_COLLECTION,
      'post',
      'json',
      (_status: number, reply?: CollectionReply | null) => {
        if (!reply?.data || userId !== UserMgr.userId || wIndex !== ProjectMgr.wIndex) return;
        this.setLike(Number(reply.data.praise_num) !== 0);
        this.setFavor(Boolean(reply.data.is_collection));
      },
      form,
    );
  }

  /** The reader is logged in: the story goes on in the state that belongs to them. */
  protected acceptLogin(token?: string): void {
    takeLogin(token);
    this.getLikeFav();
    upper.coreMgrFun.refreshRestoreCmd();
    NqCommon.observer.notice('toLoginSuccess');
  }

  protected acceptPay(): void {
    NqCommon.observer.notice('toPaySuccess');
  }

  /** The app's answer to an action; 1 is a like, 2 a favour, and the others change nothing. */
  protected acceptAction(type: number, on: boolean): void {
    if (type === 1) this.setLike(on);
    else if (type === 2) this.setFavor(on);
  }

  protected openEndingCard(ending?: ShareEnding): void {
    console.log('结局分享');
    upper.endingFun?.openType({ type: SHARE_VIEW, data: ending?.shareData });
  }

  /** The record that the share sheet takes; `text` stands where an app wants something written. */
  protected shareRecord(picture: string, text: string): ShareRecord {
    return {
      shareTitle: '1',
      shareCover: picture,
      shareUrl: text,
      shareDes: text,
      shareWBDes: text,
      sharePosition: ENDING_PICTURE,
      shareBlock: 1,
      shareMiniPro: 0,
      shareOneImg: 'image',
    };
  }
}
