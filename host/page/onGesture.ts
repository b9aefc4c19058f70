/** What browsers take for the reader's own doing. */
const GESTURES = ['touchend', 'click', 'keydown'];

/** Browsers allow some things only while such an event goes through the page. */
export function onGesture(act: () => void): void {
  for (const type of GESTURES) document.addEventListener(type, act, true);
}
