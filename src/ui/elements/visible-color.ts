/** A colour that users or chance have chosen, so light or dark that it can be seen in both themes. */
export const toVisibleColor = (color: string): string =>
  `oklch(from ${color} clamp(0.55, l, 0.8) c h)`;
