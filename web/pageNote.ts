/** Milliseconds that a note can be read. */
const STAYS = 4000;

let note: HTMLOutputElement | undefined;
let leaving = 0;

/** Tells something over the page that nobody has to close; the next note takes its place. */
export function showNote(text: string): void {
  if (!note) {
    note = document.createElement('output');
    document.body.append(note);
  }
  note.textContent = text;
  note.classList.add('seen');
  clearTimeout(leaving);
  leaving = window.setTimeout(() => note?.classList.remove('seen'), STAYS);
}
