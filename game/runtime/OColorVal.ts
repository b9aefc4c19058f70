import { type HostColor, host } from './host';
import { int } from './int';

/**
 * A colour as story files write it: "red,green,blue", with the opacity behind when there is one; 0 to 255 each. Whoever has
 * to know it later keeps it: no host tells what its own colours are made of.
 */
export class OColorVal {
  R = 0;
  G = 0;
  B = 0;
  A = 255;

  constructor(text: string);
  constructor(red: number | string, green: number | string, blue: number | string, alpha?: number | string);
  constructor(...given: (number | string | undefined)[]) {
    const parts = given.length === 1 ? String(given[0]).split(',') : given;
    if (parts.length < 3 || parts.length > 4) return;
    [this.R, this.G, this.B] = parts.map(int);
    if (parts[3] !== undefined) this.A = int(parts[3]);
  }

  getColor(): HostColor {
    return host.SALColor(this.R, this.G, this.B, this.A);
  }
}
