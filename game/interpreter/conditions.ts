import type { StoryEvent } from '../data/DStory';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { int } from '../runtime/int';
import { offersTouch, takesTouch } from './touches';

/** The relations of two numbers, by the number that stories name them by. */
const RELATIONS: readonly ((left: number, right: number) => boolean)[] = [
  (left, right) => left === right,
  (left, right) => left >= right,
  (left, right) => left <= right,
  (left, right) => left > right,
  (left, right) => left < right,
  (left, right) => left !== right,
];

const PLATFORMS: Record<string, number | undefined> = { pc: 1, web: 2, android: 3, ios: 4, h5: 5 };

/** What the right side of a comparison comes from. */
const VALUE = 1;
const EX_VALUE = 2;
const LARGEST = 3;
const SMALLEST = 4;

/** What `maxValue` and `minValue` answer for a list without numbers. */
const NO_LARGEST = -1_000_000_000;
const NO_SMALLEST = 10_000_000_000;

export function compareVar(left: number, right: number, relation: number): boolean {
  return RELATIONS[relation]?.(left, right) ?? false;
}

export function getValueB(source: number, operand: number): number {
  const { vars, varsEx } = rt.tv.system;
  if (source === VALUE) return vars.getVar(operand);
  return source === EX_VALUE ? varsEx.getVar(operand) : operand;
}

/** Of a list such as "n|9,n|10". */
export function maxValue(list: string): number {
  const numbers = numbersOf(list);
  return numbers.length ? Math.trunc(Math.max(...numbers)) : NO_LARGEST;
}

export function minValue(list: string): number {
  const numbers = numbersOf(list);
  return numbers.length ? Math.trunc(Math.min(...numbers)) : NO_SMALLEST;
}

function numbersOf(list: string): number[] {
  const numbers = list.split(',').map(item => Number.parseFloat(item.split('|')[1]));
  return numbers.filter(number => !Number.isNaN(number));
}

/** The number of the reader's platform; none for one that stories don't know. */
export function checkPaltform(): number | undefined {
  return PLATFORMS[GloableData.getInstance().userData.platform?.toLowerCase()];
}

/** What a condition asks about, by the mark in its first field. */
type Subject = 'exValue' | 'touch' | 'flowers' | 'platform' | 'task' | 'value';

const MARKS: readonly (readonly [mark: string, subject: Subject])[] = [
  ['EX', 'exValue'],
  ['MO', 'touch'],
  ['FL', 'flowers'],
  ['PT', 'platform'],
  ['TA', 'task'],
];

export function subjectOf(field: string): Subject {
  return MARKS.find(([mark]) => field.includes(mark))?.[1] ?? 'value';
}

/** The left side of a comparison. */
export function leftOf(subject: Subject, field: string): number {
  const { vars, varsEx } = rt.tv.system;
  if (subject === 'exValue') return varsEx.getVar(int(field.split('|')[1]));
  if (subject === 'flowers') return Number(GloableData.getInstance().userData.totalFlower);
  return vars.getVar(int(field));
}

/** One condition of an advanced one. */
export function checkIIF({ Argv }: Pick<StoryEvent, 'Argv'>): boolean {
  const subject = subjectOf(Argv[0]);
  if (subject === 'touch') return takesTouch([Argv[1], Argv[2], Argv[3]]);
  if (subject === 'platform') return int(Argv[3]) === checkPaltform();
  if (subject === 'task') return false; // works name tasks, but no player has them
  const source = int(Argv[2]);
  const operand = { [LARGEST]: maxValue, [SMALLEST]: minValue }[source] ?? int;
  return compareVar(leftOf(subject, Argv[0]), getValueB(source, operand(Argv[3] ?? '')), int(Argv[1]));
}

/** Fields of an option's condition that names an area: its four numbers stand apart. */
const WITH_AREA = 7;

/** Whether an option is offered; its condition is one text, empty for none. */
export function choiceIf(text: string | undefined): boolean {
  if (!text) return true;
  const fields = text.split(',');
  const subject = subjectOf(fields[0].replace(/ex/i, 'EX'));
  const hasMark = subject !== 'value' && subject !== 'task';
  if (!hasMark && (subject === 'task' || fields.length >= WITH_AREA)) return false;
  if (subject === 'touch') return isOptionTouched(fields);
  if (subject === 'platform') return int(fields[3]) === checkPaltform();
  return compareVar(leftOf(subject, fields[0]), getValueB(int(fields[2]), int(fields[3])), int(fields[1]));
}

function isOptionTouched(fields: readonly string[]): boolean {
  const hasArea = fields[1] === '0' && fields.length === WITH_AREA;
  return offersTouch(hasArea ? ['0', fields.slice(2, 6).join(), fields[6]] : ['1', fields[2], fields[3]]);
}
