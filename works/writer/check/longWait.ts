const MINUTE = 60;

/** What is odd about so many seconds in which the story stands still, as the end of a sentence. */
export function longWait(seconds: number): string | undefined {
  if (!(seconds >= MINUTE)) return undefined;
  const minutes = Math.round(seconds / MINUTE);
  return `lasts ${minutes === 1 ? 'a minute' : `${minutes} minutes`}: it counts seconds, not milliseconds`;
}
