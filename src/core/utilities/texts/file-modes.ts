/** `displayMode(420)` is "0o644". */
export const displayMode = (mode: number): string => `0o${mode.toString(8)}`;
