import { getInjectable } from "#core/container/injectable.ts";
import { unsavedTextsInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import {
  forgetSessionTexts,
  keepSessionText,
  readSessionText,
} from "#core/utilities/page/session-texts.ts";
import { onTabCloseInjectionToken } from "#workspace/main-view/contracts.ts";
import type { SelectedHelmRelease } from "../contracts.ts";

/** Values of a release that the user works on. */
export type ValuesDraft = {
  readonly text: string;
  /** Whether they take the place of those that the user has given, and not of all. */
  readonly isOfUserSupplied: boolean;
};

const beginningOfKeys = "helm values ";
const getKey = (tabId: string, release = "") => `${beginningOfKeys}${tabId} ${release}`;

/** Keeps them for the next page. Values often hold passwords, so they are on no disk. */
export const createValuesDraft = ({
  tabId,
  clusterId,
  namespace,
  name,
}: SelectedHelmRelease & { readonly tabId: string }) => {
  const key = getKey(tabId, [clusterId, namespace, name].join("/"));

  return {
    read: (): ValuesDraft | undefined => JSON.parse(readSessionText(key) ?? "null") ?? undefined,
    keep: (draft: ValuesDraft | undefined) => keepSessionText(key, draft && JSON.stringify(draft)),
  };
};

export const forgetValuesDraftsOnTabCloseInjectable = getInjectable({
  id: "forget-helm-values-drafts-on-tab-close",
  injectionToken: onTabCloseInjectionToken,
  instantiate:
    () =>
    ({ id }) =>
      forgetSessionTexts(getKey(id)),
});

export const unsavedHelmValuesInjectable = getInjectable({
  id: "unsaved-helm-values",
  injectionToken: unsavedTextsInjectionToken,
  instantiate: () => ({
    beginningOfKeys,
    getNames: (keys) => keys.map((key) => key.slice(key.lastIndexOf("/") + 1)),
  }),
});
