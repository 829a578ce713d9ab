import { getInjectable } from "#core/container/injectable.ts";
import { unsavedTextsInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import {
  findSessionTexts,
  keepSessionText,
  readSessionText,
} from "#core/utilities/page/session-texts.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";

const beginningOfKeys = "unsaved texts ";

/**
 * What the user has typed into the details of something and not saved. He finds it there again, whatever has closed
 * them. It may be secret, so it is on no disk. The path names what it is about, with the name at its end.
 */
export const getUnsavedTexts = <Texts extends object>(
  { clusterId, tabId }: ClusterTab,
  path: string,
) => {
  const endOfKey = ` ${clusterId} ${path}`;
  const findKeys = () => findSessionTexts(beginningOfKeys).filter((key) => key.endsWith(endOfKey));

  return {
    read: (): Texts | undefined =>
      findKeys().map((key) => JSON.parse(readSessionText(key) ?? "null"))[0],
    /** With the tab that he has typed it in last. */
    keep: (texts: Texts | undefined): void => {
      for (const key of findKeys()) {
        keepSessionText(key, undefined);
      }

      if (texts) {
        keepSessionText(`${beginningOfKeys}${tabId}${endOfKey}`, JSON.stringify(texts));
      }
    },
  };
};

export const unsavedTextsOfDetailsInjectable = getInjectable({
  id: "unsaved-texts-of-details",
  injectionToken: unsavedTextsInjectionToken,
  instantiate: () => ({
    beginningOfKeys,
    getNames: (keys) => keys.map((key) => key.slice(key.lastIndexOf("/") + 1)),
  }),
});
