/** The kinds of what is fetched ahead of the reader. */
export const ResourceType = {
  TEXTURE: 'texture',
  SOUND: 'sound',
  CHAPTERDATA: 'chapterData',
  /** The pictures of a system scene. */
  SCENE: 'scene',
} as const;

export type ResourceType = (typeof ResourceType)[keyof typeof ResourceType];

/** Scenes and chapters may have the same ids. */
export const sceneKey = (id: string | number): string => `scene ${id}`;

/** Something fetched ahead of the reader, and how many of the steps ahead need it. */
export class Resource {
  useCount = 1;
  /** A chapter's script, or the addresses of a scene's pictures. */
  data?: unknown;

  /** The path is an address, the id of a chapter, or a scene's key. */
  constructor(
    readonly path: string,
    readonly type: ResourceType,
  ) {}

  /** The pictures of a scene; an empty text stands for one that was given back. */
  get pictures(): string[] {
    return (this.data as string[] | undefined) ?? [];
  }
}
