import { BaseEvent } from '../BaseEvent';

/** A note of the author's, which only the log shows. */
export class Comments extends BaseEvent<{ comment_text?: string }> {
  override exe(): void {
    this.sendLog('注释字段', null, `注释内容 = ${this.attribuate.comment_text}`);
    this.exeFinish();
  }
}
