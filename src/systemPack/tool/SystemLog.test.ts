/*
 * Checks when the log posts to the page that embeds the player, by emptying the recorded messages
 * and sending answers back. The cases of the first test share one log and run in order, so each
 * starts from the switch that the one before has left.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { type AuthorsPage, authorsPage } from '../../../tests/kit/authorsPage';
import { SystemLog } from './SystemLog';

let page: AuthorsPage;
afterEach(() => page.close());

it('asks the tool whether it listens, and sends only while it does', () => {
  page = authorsPage();
  // The page has to be there first, since creating the log posts its question at once.
  const log = SystemLog.instance;
  const { event } = SystemLog.funcType;
  const { origin } = page.messages[0];
  expect(page.messages.splice(0)).toEqual([{ funcName: 'getDevelopState', data: '', origin }]);

  const switchTo = (data: unknown, from?: string) => page.send({ funcName: 'developSwitch', data }, from);
  const isSent = () => {
    log.sendLog({ type: 'x' }, event);
    return page.messages.splice(0).length === 1;
  };
  const cases: [() => void, boolean][] = [
    [() => {}, false],
    [() => switchTo('open', 'https://other.example'), false],
    [() => switchTo('open'), true],
    [() => page.send('no JSON'), true],
    [() => page.send(null), true],
    [() => page.send({ funcName: 'other', data: 'close' }), true],
    [() => switchTo('close'), false],
    [() => page.send('{"funcName":"developSwitch","data":"open"}'), true],
  ];
  expect(
    cases.map(([act]) => {
      act();
      return isSent();
    }),
  ).toEqual(cases.map(([, expected]) => expected));

  // Events are logged when their own switch is on, too.
  expect(log.isSendLog).toBe(false);
  // The last case left the tool's switch on, so this second switch is all that `isSendLog` still
  // lacks.
  log.changeLogStatus(true);
  expect(log.isSendLog).toBe(true);
});

it('keeps to itself outside of a web page', () => {
  page = authorsPage();
  page.messages.length = 0;
  vi.stubGlobal('windowInfo', { ...windowInfo, plat: 'android' });
  // Forgets the instance, so the next use creates one under "android", which neither asks nor
  // hears the "open" below.
  SystemLog.instance.dispose();
  SystemLog.instance.sendLog({}, SystemLog.funcType.data);
  page.send({ funcName: 'developSwitch', data: 'open' });
  SystemLog.instance.sendLog({}, SystemLog.funcType.data);
  expect(page.messages).toEqual([]);
});
