import { createHash } from 'node:crypto';

/** Files of works lie under their digests. */
export const digestOf = (content: string | Uint8Array) => createHash('md5').update(content).digest('hex');
