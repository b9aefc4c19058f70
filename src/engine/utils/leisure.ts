type Task = () => void;

/** What waits for the first line; null once readers have had it. */
let waiting: Task[] | null = [];

/** Does what no first line needs: at once, or when readers have had that line. The start belongs to the story. */
export function atLeisure(task: Task): void {
  if (waiting) waiting.push(task);
  else task();
}

/** Readers go on from what they have seen: there is time for the rest. */
export function beginLeisure(): void {
  const tasks = waiting;
  waiting = null;
  for (const task of tasks ?? []) task();
}
