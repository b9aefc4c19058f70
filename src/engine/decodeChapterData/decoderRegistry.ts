import type { ADecodeViewBase } from './exeCmdCore/ADecodeViewBase';

export type DecoderClass = new (chapterId: string) => ADecodeViewBase;

/** The path decoder of each presentation mode. Bring-up fills it, so that the path store imports none of them. */
export const decoderRegistry = new Map<number, DecoderClass>();
