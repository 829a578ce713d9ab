import {
  forgetSessionTexts,
  keepSessionText,
  readSessionText,
} from "#core/utilities/page/session-texts.ts";

type Texts = Readonly<Record<string, string>>;

/**
 * What the user has typed into the details of an object and not saved. He finds it there again, whatever has closed
 * them. It may be secret, so it is on no disk.
 */
export const getUnsavedTexts = (
  clusterId: string,
  { metadata }: { readonly metadata: { readonly uid?: string | undefined } },
) => {
  const key = `unsaved texts ${clusterId} ${metadata.uid}`;

  return {
    read: (): Texts => JSON.parse(readSessionText(key) ?? "{}"),
    keep: (texts: Texts): void =>
      Object.keys(texts).length > 0
        ? keepSessionText(key, JSON.stringify(texts))
        : forgetSessionTexts(key),
  };
};
