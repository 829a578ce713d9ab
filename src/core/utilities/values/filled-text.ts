/** The value, if it is a text with anything in it. */
export const toFilledText = (value: unknown): string | undefined =>
  typeof value === "string" && value ? value : undefined;
