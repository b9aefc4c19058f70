/** One way to run the player: it finds the work and mounts the stage. */
export interface RunMode {
  mounted(): void;
}

/** The words of a page type, in the order in which they are looked for: some contain "preview" themselves. */
const WORDS = ['clientpreview', 'editorpreview', 'realview', 'preview'] as const;

/** The run mode of each word; their own files bring them in. */
export const runModes: Partial<Record<(typeof WORDS)[number], new () => RunMode>> = {};

/** Makes the run mode whose word the page type contains. */
export function createRunMode(pageType: string): RunMode {
  const word = WORDS.find(each => pageType.includes(each));
  if (!word) throw new Error(`no run mode for the page type "${pageType}"`);
  const Mode = runModes[word];
  if (!Mode) throw new Error(`the run mode "${word}" isn't part of this player`);
  return new Mode();
}
