import type { StateFile } from './StateFile';

/** What a route gets to see of a request. */
export interface Call {
  /** As it was sent, with its leading "/". */
  path: string;
  /** Name and port by which the platform was asked; it is often reached at another port than the usual one. */
  host: string;
  /** When it came, in milliseconds. */
  time: number;
  query: Record<string, string>;
  /** Who asks, where the platform must know that again; a route that gives a browser its name sets it. */
  browser?: string;
  /** The fields of the body, JSON or form; a file is its bytes. */
  form: Record<string, unknown>;
}

/** Answers a record, sent as JSON, or a text or bytes, sent as they are; undefined stands for "not found". */
export type Answer = (call: Call, memory: StateFile) => unknown;

export interface Route {
  method: 'GET' | 'POST';
  /** One that ends in "/" takes everything below it. */
  path: string;
  answer: Answer;
  /** What its answer is for a browser that asks by itself; most services answer scripts alone. */
  shownAs?: 'image' | 'document';
}

/** Takes the whole address from the engine's table, so that both sides always agree. */
const route = (method: Route['method'], address: string, answer: Answer): Route => ({
  method,
  path: new URL(address).pathname,
  answer,
});

export const get = (address: string, answer: Answer, shownAs?: Route['shownAs']): Route => ({
  ...route('GET', address, answer),
  shownAs,
});
export const post = (address: string, answer: Answer): Route => route('POST', address, answer);

/** The services' envelope. */
export const done = (data: unknown = null) => ({
  isOk: true,
  data,
  message: { code: 1, context: '', message: '请求成功', title: '', type: '' },
});

export const refused = (code: number, message: string) => ({
  isOk: false,
  data: null,
  message: { code, context: '', message, title: '', type: '' },
});
