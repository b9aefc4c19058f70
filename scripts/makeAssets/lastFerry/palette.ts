/** The colours that the pictures of the last ferry share: a summer night by the river, and who is still awake. */
export const INK = '#262140';
export const MIDNIGHT = '#131c40';
export const NIGHT = '#22366b';
export const DUSK = '#4a6a9c';
export const TEAL = '#2f8f83';
export const DARK_TEAL = '#1f6660';
export const CORAL = '#f4775a';
export const LAMP = '#ffd166';
export const CREAM = '#fff3dc';
export const PALE = '#dfe6f2';
export const BLUSH = '#ef8a72';
