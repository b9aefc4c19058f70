/** The colours that the pictures of the late bowl share: a street in the rain, and one lamp. */
export const INK = '#211833';
export const NIGHT = '#14122e';
export const DUSK = '#2c2752';
export const PLUM = '#573458';
export const MIST = '#8fa3d6';
export const TEAL = '#2f8c88';
export const RED = '#cf4a3c';
export const DARK_RED = '#8c2c33';
export const LAMP = '#ffb65a';
export const GLOW = '#ffe0a3';
export const CREAM = '#fff1da';
export const WOOD = '#9a5c3c';
export const DARK_WOOD = '#5a3131';
export const SKIN = '#f6c8a0';
