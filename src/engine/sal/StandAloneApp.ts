import type { MessageCallback } from '../../../host/HostApi';
import { packageSettings } from '../../packageSettings';
import { upper } from '../upper';
import { SALInterface } from './SALInterface';
import { wallTime } from './wallTime';

/** Login-only messages that follow one another faster than this are one tap too many; in milliseconds. */
const LOGIN_ONLY_PAUSE = 2000;

/** The account that the app made for the reader. */
interface AppAccount {
  userName?: string;
  password?: string;
}

/** What the app answered to a login-only message, and who still waits for that. */
interface LoginOnlyCall {
  answer?: Parameters<MessageCallback>;
  waiting: MessageCallback[];
}

/** The logins and accounts of the app that holds this one work; they go to it as messages. */
export class StandAloneApp {
  /** When the last login-only message went out, in milliseconds. */
  static lastLoginOnly?: number;
  private static _loginOnly: LoginOnlyCall = { waiting: [] };

  static login(data: Record<string, unknown>, reply?: MessageCallback | null): void {
    send('callLogin', Object.assign(data, { wIndex: wIndex(), width: 0, height: 0 }), reply);
  }

  static showAccount(): string | Promise<string> {
    upper.publicWatch.observe.notice('show_menu_btn', false);
    if (upper.projectMgr.isAlone === false) {
      const { previewAccount, previewPassword } = packageSettings;
      return `${accountText(previewAccount, previewPassword)}(默认密码 可修改)`;
    }
    return new Promise(resolve => {
      send('callRegisterOnlyInterface', { wIndex: wIndex() }, (_status, account?: AppAccount | null) =>
        resolve(accountText(account?.userName, account?.password)),
      );
    });
  }

  static loginOnly(type: unknown, reply?: MessageCallback | null): void {
    const now = wallTime();
    const last = StandAloneApp.lastLoginOnly;
    if (last !== undefined && now - last < LOGIN_ONLY_PAUSE) {
      StandAloneApp._shareAnswer(reply);
      return;
    }
    StandAloneApp.lastLoginOnly = now;
    const call: LoginOnlyCall = { waiting: reply ? [reply] : [] };
    StandAloneApp._loginOnly = call;
    send('callLoginOnlyInterface', { type, wIndex: wIndex() }, (...answer) => {
      call.answer = answer;
      for (const waiting of call.waiting.splice(0)) waiting(...answer);
    });
  }

  /** Nothing is sent, but whoever asked holds its script until there is an answer. */
  private static _shareAnswer(reply?: MessageCallback | null): void {
    const { answer, waiting } = StandAloneApp._loginOnly;
    if (!reply) return;
    if (answer) reply(...answer);
    else waiting.push(reply);
  }
}

function accountText(name?: string | null, password?: string | null): string {
  return `账号：${name ?? ''}\n密码：${password ?? ''}`;
}

function wIndex(): string {
  return upper.projectMgr.wIndex ?? '0';
}

function send(type: string, data: Record<string, unknown>, reply?: MessageCallback | null): void {
  SALInterface.SAL_sendMessage(JSON.stringify({ type, data }), reply);
}
