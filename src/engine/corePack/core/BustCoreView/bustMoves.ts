/** Whether the bust dialogue's background pans, and whether its speakers slide. The core that was made last decides. */
export const bustMoves = { background: true, roles: true };
