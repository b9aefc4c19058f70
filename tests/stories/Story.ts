import * as flow from '../../works/writer/flow';
import { closeScene } from '../../works/writer/Scene';
import * as scenery from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { group, picture } from '../../works/writer/widgets';

/** A part of a chapter in the writer's words. The lists in it hold further parts, as an option holds what follows it. */
export type Phrase = readonly (string | readonly Phrase[])[];

export interface StoryChapter {
  name: string;
  /** How the work declares it: "work.child('cave')". */
  declaration: string;
  parts: readonly Phrase[];
  /** An ending that no jump leads to. */
  comesByItself?: boolean;
}

/** A whole story as it's written down: it can be printed, cut shorter and told. */
export interface Story {
  seed: number;
  /** What it's made of, by the names that its phrases use: `{ coins: "work.number('coins')" }`. */
  cast: Record<string, string>;
  /** What has to be said of the work where a word is used: `{ card: "ned.hasStory('Ned', 'Old.')" }`. */
  requirements?: Record<string, string>;
  chapters: readonly StoryChapter[];
  /** Read on a screen that is wider than high, in the layout for it. */
  isWide?: boolean;
  /** Pictures come so many milliseconds late. */
  pictureDelay?: number;
  /** Half of them never come. */
  losesPictures?: boolean;
}

/** Longer lists stand on several lines. */
const LINE_WIDTH = 70;

const words = { ...flow, ...scenery, closeScene, group, picture };

/** The story as its writer would type it. What it doesn't use isn't declared. */
export function sourceOf({ cast, requirements = {}, chapters, ...reading }: Story): string {
  const told = reached(chapters);
  const declared = told.map(({ name, declaration }) => `const ${name} = ${declaration};`);
  const story = [...declared, ...told.map(tell)].join('\n');
  const required = Object.keys(requirements).filter(word => mentions(story, word));
  const text = [...required.map(word => `${requirements[word]};`), story].join('\n');
  // A part of the cast may need others, which stand before it.
  const source = Object.entries(cast).reduceRight(
    (below, [name, made]) => (mentions(below, name) ? `const ${name} = ${made};\n${below}` : below),
    text,
  );
  const notes = [
    ...(reading.isWide ? ['// In the wide layout'] : []),
    ...(reading.pictureDelay ? [`// Pictures come ${reading.pictureDelay} ms late`] : []),
    ...(reading.losesPictures ? ['// Half of the pictures never come'] : []),
  ];
  return [...notes, source].join('\n');
}

export function workOf(story: Story): Work {
  const work = new Work('Story', { id: '7' });
  new Function('work', ...Object.keys(words), sourceOf(story))(work, ...Object.values(words));
  return work;
}

/** The first chapter, the endings that come by themselves, and all to which a way leads. */
function reached(chapters: readonly StoryChapter[]): StoryChapter[] {
  const found = new Set(chapters.filter(({ comesByItself }, at) => at === 0 || comesByItself));
  for (const from of found) {
    for (const chapter of chapters) if (mentions(tell(from), chapter.name)) found.add(chapter);
  }
  return chapters.filter(chapter => found.has(chapter));
}

const mentions = (text: string, name: string) => new RegExp(`\\b${name}\\b`).test(text);

const tell = ({ name, parts }: StoryChapter) => `${name}.tells${listed(parts, '()')};`;

function listed(parts: readonly Phrase[], [open, close]: string): string {
  const texts = parts.map(phrase =>
    phrase.map(piece => (typeof piece === 'string' ? piece : listed(piece, '[]'))).join(''),
  );
  const line = texts.join(', ');
  if (line.length < LINE_WIDTH && !line.includes('\n')) return open + line + close;
  return `${open}\n${texts.map(text => `  ${text.replaceAll('\n', '\n  ')},\n`).join('')}${close}`;
}
