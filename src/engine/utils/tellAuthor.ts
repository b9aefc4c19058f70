const told = new Set<string>();

/** Tells authors in the console what is wrong with their story, once: a line may come again and again. */
export function tellAuthor(trouble: string): void {
  if (told.has(trouble)) return;
  told.add(trouble);
  console.error(trouble);
}
