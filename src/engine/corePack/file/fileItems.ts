import { HTTPURL } from '../../config/HTTPURL';
import { material } from '../../utils/misc';
import { ProjectMgr } from '../data/ProjectMgr';

/** One picture or sound of "filemap.bin". */
export interface FileEntry {
  /** Path on the resource server, or in the desktop editor's folder. */
  image_info_url?: string;
  /** Role pictures of the desktop editor: the folder of the set. */
  image_style_id?: string | number;
  /** Role pictures: the path of each size and mood, by "<size>_0_<mood>". */
  details?: Record<string, string>;
  audio_name?: string;
  audio_url?: string;
  attachment?: { audio_url?: string } | null;
  /** Emotion bubbles: a record, or its JSON text. */
  configJson?: BubbleConfig | string | null;
  /** Set while the file is read: whether the platform publishes the material. */
  isOfficial?: boolean;
}

export interface BubbleConfig {
  emotionAnimationType?: number | string;
}

/** The width that stands in the paths of material published at several resolutions. */
const FULL_WIDTH = '_1080';

const atResolution = (path: string) => path.replace(FULL_WIDTH, `_${material.resolution}`);

/**
 * A piece of the work's material. Addresses are built when they are asked for: the resolution, the server and the
 * folder can change meanwhile.
 */
export abstract class BaseItem {
  readonly name: string = '';
  readonly imageStyleId: string;
  readonly imageInfoUrl: string;
  readonly isOfficial: boolean;

  constructor(entry: FileEntry, path = entry.image_info_url?.split('!')[0]) {
    this.imageStyleId = String(entry.image_style_id ?? '');
    this.imageInfoUrl = path ?? '';
    this.isOfficial = Boolean(entry.isOfficial);
  }

  /** Whether the file lies in the desktop editor's folder. */
  get isLocalPath(): boolean {
    return this.imageInfoUrl.startsWith('/Graphics') || this.imageInfoUrl.startsWith('/Audio');
  }

  /** Mood and size matter to role pictures alone. */
  getSrc(_key?: string, _mood?: number | string | null, _size?: string): string {
    return this.address;
  }

  protected get address(): string {
    return (this.isLocalPath ? ProjectMgr.localWorkPath : HTTPURL.CDN_URL) + this.imageInfoUrl;
  }

  /** The address of a picture that the platform keeps at each resolution. */
  protected get sizedAddress(): string {
    return this.isOfficial && !this.isLocalPath ? `${this.address}_${material.resolution}` : this.address;
  }
}

/** A file of a plug-in. */
export class FileLogicItem extends BaseItem {}

/** Music, an effect or a voice. */
export class FileAudioItem extends BaseItem {
  override readonly name: string;

  constructor(entry: FileEntry) {
    super(entry, entry.attachment ? entry.attachment.audio_url : entry.audio_url);
    this.name = entry.audio_name ?? '';
  }
}

/** A sound of a plug-in. */
export class FileLogicAudioItem extends FileAudioItem {}

/** A background, a foreground or an illustration. */
export class FileImageItem extends BaseItem {
  override getSrc(): string {
    if (this.isLocalPath || !this.imageInfoUrl.includes(FULL_WIDTH)) return this.sizedAddress;
    return HTTPURL.CDN_URL + atResolution(this.imageInfoUrl);
  }
}

/** An emotion bubble. */
export class BubbleImageItem extends BaseItem {
  readonly configJson?: BubbleConfig;

  constructor(entry: FileEntry) {
    super(entry);
    this.configJson = readConfig(entry.configJson);
  }

  override getSrc(): string {
    return this.sizedAddress;
  }
}

/** One broken text must not cost the work its other files. */
function readConfig(config: FileEntry['configJson']): BubbleConfig | undefined {
  if (typeof config !== 'string') return config ?? undefined;
  try {
    return JSON.parse(config) ?? undefined;
  } catch {
    return undefined;
  }
}

/** A role: one picture for each size and mood. */
export class FileRoleItem extends BaseItem {
  readonly details?: Record<string, string>;

  constructor(entry: FileEntry) {
    super(entry);
    this.details = entry.details;
  }

  override getSrc(_key?: string, mood?: number | string | null, size = 'f'): string {
    const variant = `${size}_0_${Number(mood) > 0 ? mood : 0}`;
    if (this.isLocalPath) {
      const type = size === 'f' ? '.jpg' : '.png';
      return `${ProjectMgr.localWorkPath}${this.imageStyleId}/done/original/_1_${variant}${type}`;
    }
    if (this.details) {
      const path = this.details[variant] ?? this.details[`${size}_0_0`];
      return path ? HTTPURL.CDN_URL + atResolution(String(path)) : '';
    }
    const address = `${HTTPURL.CDN_URL}${this.imageInfoUrl}_${variant}`;
    return this.isOfficial ? `${address}_${material.resolution}` : address;
  }
}
