import { getInjectable } from "#core/container/injectable.ts";
import { unsavedTextsInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import {
  findSessionTexts,
  keepSessionText,
  readSessionText,
} from "#core/utilities/page/session-texts.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { onDockViewDestroyInjectionToken } from "#workspace/dock/contracts.ts";

const beginningOfKeys = "unsaved texts ";

/**
 * What the user has typed into the details of something and not saved. He finds it there again, whatever has closed
 * them, and in which tab he opens them. Where he has typed in several windows, each tab keeps its own. It may be
 * secret, so it is on no disk. The path names what it is about, with the name at its end.
 */
export const getUnsavedTexts = <Texts extends object>(
  { clusterId, tabId }: ClusterTab,
  path: string,
) => {
  const endOfKey = ` ${clusterId} ${path}`;
  const ownKey = `${beginningOfKeys}${tabId}${endOfKey}`;
  /** Another tab's, as long as he only goes on with what he has typed there. */
  let key = ownKey;

  return {
    read: (): Texts | undefined => {
      const keys = findSessionTexts(beginningOfKeys).filter((each) => each.endsWith(endOfKey));
      key = keys.includes(ownKey) ? ownKey : (keys[0] ?? ownKey);

      return JSON.parse(readSessionText(key) ?? "null") ?? undefined;
    },
    keep: (texts: Texts | undefined): void => {
      keepSessionText(key, undefined);
      key = ownKey;
      keepSessionText(key, texts && JSON.stringify(texts));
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

/** Nobody can save them any more. */
export const forgetUnsavedTextsOfGoneClusterInjectable = getInjectable({
  id: "forget-unsaved-texts-of-gone-cluster",
  injectionToken: onDockViewDestroyInjectionToken,
  instantiate: () => (clusterId: string) => {
    for (const key of findSessionTexts(beginningOfKeys)) {
      if (key.includes(` ${clusterId} `)) {
        keepSessionText(key, undefined);
      }
    }
  },
});
