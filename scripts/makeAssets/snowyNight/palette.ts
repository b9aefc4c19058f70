/** The colours that the pictures of the snowy night share. */
export const INK = '#33202a';
export const WOOD = '#7c4c39';
export const DARK_WOOD = '#4d3128';
export const PAPER = '#fbf2dc';
export const GREEN = '#2f6b58';
export const DARK_GREEN = '#1d4a3b';
export const RED = '#b0392f';
export const GOLD = '#e6b878';
export const BLUSH = '#f2a07a';
