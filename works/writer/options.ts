/** What the reader can choose: `{ Climb: [...], Wait: [] }`, or pairs, which keep the order of titles like "10". */
export type Options<T> = Readonly<Record<string, T>> | readonly (readonly [title: string, option: T])[];

const isPairs = <T>(options: Options<T>): options is readonly (readonly [string, T])[] =>
  Array.isArray(options);

/** The options in their author's order. */
export function optionsIn<T>(options: Options<T>): readonly (readonly [title: string, option: T])[] {
  if (isPairs(options)) {
    const title = options.find(pair => !Array.isArray(pair));
    if (title) throw new Error(`the option "${title}" doesn't say what follows it: { '${title}': [...] }`);
    return options;
  }
  if (typeof options === 'string')
    throw new Error(`the option "${options}" doesn't say what follows it: { '${options}': [...] }`);
  const all = Object.entries(options);
  const number = all.find(([title]) => /^(0|[1-9]\d*)$/.test(title));
  // The language puts them first, sorted.
  if (number && all.length > 1) {
    const [title] = number;
    throw new Error(
      `the option "${title}" is a whole number and loses its place: write all as pairs, [['${title}', [...]], ...]`,
    );
  }
  return all;
}
