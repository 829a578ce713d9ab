import type { Theme } from "#settings/themes/contracts.ts";

/** From 0 for black to 1 for white, as eyes see it. */
const getBrightness = ([red = 0, green = 0, blue = 0]: readonly number[]) =>
  (0.299 * red + 0.587 * green + 0.114 * blue) / 255;

const darkest = 0.35;
const brightest = 0.65;

/**
 * The colour in which a series is drawn, given its own in hexadecimal digits. What would be black on black, or white on
 * white, comes nearer to the colour of the texts.
 */
export const getDrawnColor = (color: string, { type }: Pick<Theme, "type">): string => {
  const channels = color.match(/[0-9a-f]{2}/gi)?.map((digits) => Number.parseInt(digits, 16)) ?? [];
  const brightness = getBrightness(channels);
  const [aim, end] = type === "dark" ? [darkest, 255] : [brightest, 0];
  const isVisible = type === "dark" ? brightness >= aim : brightness <= aim;

  if (isVisible) {
    return color;
  }

  const share = (aim - brightness) / (end / 255 - brightness);

  return `#${channels
    .map((channel) =>
      Math.round(channel + (end - channel) * share)
        .toString(16)
        .padStart(2, "0"),
    )
    .join("")}`;
};
