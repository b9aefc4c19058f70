const TEXTS = { wide: '把手机横过来，画面大得多', upright: '把手机竖过来，画面大得多' };

/** Tells whoever holds a phone the other way round than the work lies; the style knows when that is. */
export function showTurnHint(lies: keyof typeof TEXTS): void {
  const hint = document.createElement('aside');
  hint.className = lies;
  hint.textContent = TEXTS[lies];
  document.body.append(hint);
}
