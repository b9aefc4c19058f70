import { baseDecode } from '../../../../codec/base64';

/** The reader. */
class CurrentUser {
  userId = '0';
  userName = '';
  /** Comes inside the token and signs the reading-time report; it is never stored. */
  privateKey = '';
  /** Tokens that the services declared expired. */
  behindTokens: string[] = [];
  private _token = '';

  /** The login token, empty for a reader who isn't logged in. */
  get token(): string {
    return this._token;
  }

  /** Takes user id and report key from the token too; an empty value changes nothing, see `clearToken`. */
  set token(token: string | null | undefined) {
    if (!token) return;
    this.behindTokens = this.behindTokens.filter(expired => expired !== token);
    this._token = token;
    const [userId, , privateKey] = baseDecode(token).split(':');
    this.userId = userId;
    this.privateKey = privateKey ?? '';
  }

  clearToken(): void {
    this._token = '';
  }
}

export const UserMgr = new CurrentUser();
