import type { CErrorType } from '../../interface/CultivateInterface';

/** What an author's scene lacks: `type` says what it is, `id` is its number in the work. */
export interface Missing {
  type: string;
  id: string | number;
}

/** A mistake of the author's, for `SystemErrorWatch`. */
export class SystemError {
  constructor(
    public type: (typeof CErrorType)[keyof typeof CErrorType] | null,
    public data: Missing | null,
  ) {}

  clear(): void {
    this.type = null;
    this.data = null;
  }
}
