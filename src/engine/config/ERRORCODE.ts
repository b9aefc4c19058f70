interface AnswerPart {
  code: number;
  context: string;
  title: string;
  type: string;
  typeName: string;
}

/** Shaped like a server's answer, so that callers read it like one. */
export interface ErrorAnswer {
  readonly message: Readonly<AnswerPart>;
  readonly data: Readonly<AnswerPart>;
}

function errorAnswer(code: number): ErrorAnswer {
  const part = (): AnswerPart => ({
    code,
    context: '',
    title: 'token 过期',
    type: 'info',
    typeName: '消息提示',
  });
  return { message: part(), data: part() };
}

/** Ready-made answers of the request pipeline for failed token checks. */
export class ERRORCODE {
  /** The servers' answer to an expired user token. */
  static readonly TOKEN_OVER = errorAnswer(3700);
  /** Stands for an answer that can't be read. */
  static readonly SYSTEM_ERROR = errorAnswer(50000);
}
