import { request } from './request';

interface RequestDescription {
  url: string;
  method: string;
  params?: unknown;
  /** Callers name them; form fields and a JSON answer are all that is sent and read. */
  contentType?: string;
  responseType?: string;
}

/** Requests for JSON as promises. */
export class AxiosProxy {
  /** Rejects with the answer's message on any status but 200. */
  // biome-ignore lint/suspicious/noExplicitAny: the reader of each reply knows its shape
  static syncRequest2<T = any>({ url, method, params }: RequestDescription): Promise<T> {
    return new Promise((resolve, reject) => {
      const answered = (status: number, data?: T & { message?: unknown }) => {
        if (status === 200) resolve(data as T);
        else reject(data?.message);
      };
      request(url, method, 'json', answered, params);
    });
  }

  /** Resolves with the answer whatever its status. */
  // biome-ignore lint/suspicious/noExplicitAny: the reader of each reply knows its shape
  static syncRequest<T = any>(url: string, method: string, data?: unknown): Promise<T | undefined> {
    return new Promise(resolve => {
      request(url, method, 'json', (_status, answer) => resolve(answer), data);
    });
  }
}
