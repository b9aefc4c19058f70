/** Functions on `windowInfo` through which an app answers. */

// biome-ignore lint/suspicious/noExplicitAny: each answer has a shape of its own
export type Reply = (...answer: any[]) => void;

/** Installs a function for one answer. Answers the name for the app; without a reply nothing, and an empty name. */
export function installOnce(name: string, reply?: Reply): string {
  if (!reply) return '';
  windowInfo[name] = (...answer: unknown[]) => {
    // Cleared first: the reply may ask again under the same name.
    delete windowInfo[name];
    reply(...answer);
  };
  return name;
}

/** Apps give numbers as numbers or as texts: whether the leading whole number is 1. */
export function readsAsOne(value: unknown): boolean {
  return Number.parseInt(String(value), 10) === 1;
}

/** Whether it is 1, as a number or as a text. */
export function isOne(value: unknown): boolean {
  return value === 1 || value === '1';
}
