// Themes choose colours for charts and badges, where no text has to be read on or in them.

/** A theme's colour as that of a text, dark enough on light backgrounds and light enough on dark ones. */
export const getReadableText = (color: string): string =>
  `light-dark(oklch(from ${color} min(l, 0.5) c h / alpha), oklch(from ${color} max(l, 0.7) c h / alpha))`;

/** A theme's colour as the background of a white text. */
export const getBackgroundOfWhite = (color: string): string =>
  `oklch(from ${color} min(l, 0.55) c h / alpha)`;
