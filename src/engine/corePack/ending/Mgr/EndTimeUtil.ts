/** Patterns with names of their own. */
const FORMS: Record<string, string | undefined> = {
  'y-m-d h:m:s': 'yyyy-MM-dd hh:mm:ss',
  'y-m-d': 'yyyy-MM-dd',
  'm-d': 'MM-dd',
  'm-d h:m:s': 'MM-dd hh:mm:ss',
};

const WEEKDAYS = ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六'];

/** Writes points in time as the ending pages and the names of films show them. */
export class EndTimeUtil {
  /** Takes milliseconds or a date's text, and a form or a pattern of its own. */
  static format(time: number | string | Date, form = 'y-m-d h:m:s'): string {
    // The server's milliseconds may come as a text.
    const point = typeof time === 'string' && /^\d+$/.test(time) ? Number(time) : time;
    return EndTimeUtil.formatDate(new Date(point), FORMS[form] ?? form);
  }

  /** The first run of each letter becomes a number; two letters and more give two digits. */
  static formatDate(date: Date, pattern: string): string {
    const parts: [RegExp, number][] = [
      [/M+/, date.getMonth() + 1],
      [/d+/, date.getDate()],
      [/h+/, date.getHours()],
      [/m+/, date.getMinutes()],
      [/s+/, date.getSeconds()],
    ];
    const withYear = pattern.replace(/y{1,4}/, run => String(date.getFullYear()).slice(-run.length));
    return parts
      .reduce(
        (text, [letters, value]) =>
          text.replace(letters, run => (run.length > 1 ? String(value).padStart(2, '0') : String(value))),
        withYear,
      )
      .replace('w', WEEKDAYS[date.getDay()]);
  }
}
