import { wallTime } from '../../../sal/wallTime';
import { UploadExData } from '../../data/UploadExData';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';

/** Measures how long the reader hesitates before an option, in milliseconds, and reports it with the choice. */
export class ReportExButtonTimeModel {
  startTime: number | null = null;
  endTime: number | null = null;

  initStartTime(): void {
    this.startTime = wallTime();
  }

  initEndTime(): void {
    this.endTime = wallTime();
  }

  get hesitateTime(): number {
    return (this.endTime ?? 0) - (this.startTime ?? 0);
  }

  report(choice: ShowTextDiff): void {
    UploadExData.instance.uploadExButtonInfo(choice, this.hesitateTime);
  }

  endTimeAndReport(choice: ShowTextDiff): void {
    this.initEndTime();
    this.report(choice);
  }

  dispose(): void {
    this.startTime = null;
    this.endTime = null;
  }
}
