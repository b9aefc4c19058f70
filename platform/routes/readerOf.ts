import { baseDecode } from '../../codec/base64';

/** Who sent a form: a token begins with the reader's id, and is kept nowhere itself. */
export const readerOf = ({ token }: Record<string, unknown>) => baseDecode(String(token ?? '')).split(':')[0];
