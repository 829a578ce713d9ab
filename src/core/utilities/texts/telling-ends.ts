/** The end of a path that no other has, with as many folders as it takes. Nothing when another is the same. */
export const getTellingEnd = (path: string, others: readonly string[]): string | undefined => {
  const toParts = (one: string) => one.split(/[\\/]/);
  const parts = toParts(path);
  const ends = parts.map((_, index) => parts.slice(parts.length - 1 - index).join("/"));

  return ends.find(
    (end) => !others.some((other) => `/${toParts(other).join("/")}`.endsWith(`/${end}`)),
  );
};
