/** A side of the screen; display nodes have a property of each name, the distance from that side. */
export type Side = 'left' | 'right' | 'top' | 'bottom';

export const OPPOSITE: Readonly<Record<Side, Side>> = {
  left: 'right',
  right: 'left',
  top: 'bottom',
  bottom: 'top',
};
