// Texts for the page that follows this one. Session storage lies in memory alone: a secret outlives the page there,
// and is on no disk.

export const readSessionText = (key: string): string | undefined =>
  sessionStorage.getItem(key) ?? undefined;

/** The keys of all that is kept, as far as they begin so. */
export const findSessionTexts = (beginning: string): readonly string[] =>
  Object.keys(sessionStorage).filter((key) => key.startsWith(beginning));

/** Nothing takes away what was kept. */
export const keepSessionText = (key: string, text: string | undefined): void => {
  sessionStorage.removeItem(key);

  try {
    if (text !== undefined) {
      sessionStorage.setItem(key, text);
    }
  } catch {
    // The storage is full. The page itself still has the text.
  }
};

/** Drops all whose keys begin so, and gives them by their keys. */
export const takeSessionTexts = (beginning: string): Readonly<Record<string, string>> => {
  const texts = findSessionTexts(beginning).map((key) => [key, readSessionText(key) ?? ""]);

  for (const [key = ""] of texts) {
    sessionStorage.removeItem(key);
  }

  return Object.fromEntries(texts);
};
