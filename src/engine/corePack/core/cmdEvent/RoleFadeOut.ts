import { BaseEvent } from './BaseEvent';

/** Roles leave the screen. */
export class RoleFadeOut extends BaseEvent {
  /** Who leaves: 0 left, 1 centre, 2 right, 3 all, 4 the main character's box; not a number: nobody. */
  get status(): number {
    return Number.parseInt(this.argv.status, 10);
  }

  /** The roles go as their chapter says; otherwise `show_ani` decides whether that is animated. */
  get isChapterAni(): boolean {
    return this.argv.isChapterAni ?? true;
  }

  get show_ani(): boolean {
    return this.argv.show_ani ?? false;
  }

  override get finish(): boolean {
    return super.finish;
  }

  override set finish(finished: boolean) {
    super.finish = finished;
    if (finished) this.noticeAutoSave();
  }
}
