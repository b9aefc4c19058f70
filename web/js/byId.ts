/** An element that the page's own markup has. */
export const byId = <T extends HTMLElement = HTMLElement>(id: string): T => document.getElementById(id) as T;

/** Says what a press of the page's button does. */
export function onPress(id: string, press: () => void): void {
  byId(id).addEventListener('click', press);
}
