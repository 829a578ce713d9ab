/*
 * Scales an image down to 32 by 32 pixels, sorts the pixels into groups of similar colours and
 * gives the average of the largest group as a hex colour.
 */
import { provide } from "#core/container/injectable.ts";
import { findDominantColourInjectionToken } from "../contracts.ts";

const size = 32;

export const findDominantColourInjectable = provide(
  findDominantColourInjectionToken,
  () => async (source: string) => {
    const image = new Image();
    image.src = source;
    await image.decode();

    const context = new OffscreenCanvas(size, size).getContext("2d");
    context?.drawImage(image, 0, 0, size, size);
    const pixels = context?.getImageData(0, 0, size, size).data ?? [];
    const groups = new Map<number, { count: number; rgb: [number, number, number] }>();

    for (let index = 0; index < pixels.length; index += 4) {
      const [red = 0, green = 0, blue = 0, alpha = 0] = pixels.slice(index, index + 4);

      // Pixels less than about half opaque are left out, so a transparent margin doesn't win.
      if (alpha >= 128) {
        // Colours that differ little count as one.
        const key = ((red >> 5) << 6) | ((green >> 5) << 3) | (blue >> 5);
        const { count, rgb } = groups.get(key) ?? { count: 0, rgb: [0, 0, 0] };
        groups.set(key, {
          count: count + 1,
          rgb: [rgb[0] + red, rgb[1] + green, rgb[2] + blue],
        });
      }
    }

    // Among groups of equal size the one met first wins, as the sort is stable. Without any
    // counted pixel there is no group, and the result is undefined.
    const [largest] = [...groups.values()].sort((one, other) => other.count - one.count);

    return (
      largest &&
      `#${largest.rgb
        .map((sum) =>
          Math.round(sum / largest.count)
            .toString(16)
            .padStart(2, "0"),
        )
        .join("")}`
    );
  },
);
