/** Small drawings for works that tests play. */
export const svg = (width: number, height: number, drawing: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${drawing}</svg>`;

export const rectangle = (colour: string, width: number, height = width) =>
  svg(width, height, `<rect width="100%" height="100%" fill="${colour}"/>`);
