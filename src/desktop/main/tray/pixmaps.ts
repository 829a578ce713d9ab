import { readFile } from "node:fs/promises";

/** An image as panels take it: of each pixel its opacity, red, green and blue. */
export type Pixmap = readonly [width: number, height: number, pixels: Buffer];

export const readPixmap = async (pngFile: string): Promise<Pixmap> => {
  const { PNG } = await import("pngjs");
  const { width, height, data } = PNG.sync.read(await readFile(pngFile));
  const pixels = Buffer.alloc(data.length);

  for (let at = 0; at < data.length; at += 4) {
    data.copy(pixels, at, at + 3, at + 4);
    data.copy(pixels, at + 1, at, at + 3);
  }

  return [width, height, pixels];
};
