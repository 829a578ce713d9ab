import { getInjectable } from "#core/container/injectable.ts";
import { unsavedTextsInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import {
  forgetSessionTexts,
  keepSessionText,
  readSessionText,
} from "#core/utilities/page/session-texts.ts";

const beginningOfKeys = "unsaved texts ";

type Texts = Readonly<Record<string, string>>;

/**
 * What the user has typed into the details of an object and not saved. He finds it there again, whatever has closed
 * them. It may be secret, so it is on no disk.
 */
export const getUnsavedTexts = (
  clusterId: string,
  { metadata }: { readonly metadata: { readonly uid?: string | undefined; readonly name: string } },
) => {
  const key = `${beginningOfKeys}${clusterId} ${metadata.uid} ${metadata.name}`;

  return {
    read: (): Texts => JSON.parse(readSessionText(key) ?? "{}"),
    keep: (texts: Texts): void =>
      Object.keys(texts).length > 0
        ? keepSessionText(key, JSON.stringify(texts))
        : forgetSessionTexts(key),
  };
};

export const unsavedTextsOfDetailsInjectable = getInjectable({
  id: "unsaved-texts-of-details",
  injectionToken: unsavedTextsInjectionToken,
  instantiate: () => ({
    beginningOfKeys,
    getNames: (keys) => keys.map((key) => key.slice(key.lastIndexOf(" ") + 1)),
  }),
});
