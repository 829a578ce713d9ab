/*
 * Answers reactively whether the object shown in a tab's details is, or is not, of one of the
 * given kinds. Both injectables look up the tab's panel, then the object in it, then the API
 * behind the object's link, and compare that API with the kinds. As this happens inside a
 * computed, the answer follows when the tab shows another object.
 */
import { computed } from "mobx";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { isOfKind } from "#kube/api/kube-object.ts";
import { apiManagerInjectionToken } from "#kube/stores/contracts.ts";
import {
  currentObjectIsNotOfKindInjectionToken,
  currentObjectIsOfKindInjectionToken,
  type KindOfVersion,
} from "#resources/details/items/contracts.ts";
import { detailsPanelsInjectionToken } from "#resources/details/panels/contracts.ts";
import { getObjectOfPanel } from "./shown-object.ts";

/** The API that the object of a tab's details comes from. */
const getCurrentApi = (di: Di, tabId: string) => {
  const shown = getObjectOfPanel(di.inject(detailsPanelsInjectionToken).get(tabId));
  // The manager belongs to a cluster, so it is asked for only once an object, and with it a
  // cluster id, is known.
  const apiManager =
    shown && asReactive(di.inject(apiManagerInjectionToken, { clusterId: shown.clusterId }));

  return shown && apiManager?.get()?.getApi(shown.selfLink);
};

/**
 * isOfKind expects the shape of an object, so the group and version of the API are handed over as
 * its apiVersion.
 */
const isAmong = (
  kinds: readonly KindOfVersion[],
  api: { readonly kind: string; readonly apiVersionWithGroup: string },
) => isOfKind({ kind: api.kind, apiVersion: api.apiVersionWithGroup }, kinds);

export const currentObjectIsOfKindInjectable = getInjectable({
  id: "current-object-is-of-kind",
  injectionToken: currentObjectIsOfKindInjectionToken,
  lifecycle: { id: "transient" },
  instantiate: async (di, { kinds, tabId }) =>
    computed(() => {
      const api = getCurrentApi(di, tabId);

      // With nothing shown or the API not known, the answer is false.
      return api !== undefined && isAmong(kinds, api);
    }),
});

export const currentObjectIsNotOfKindInjectable = getInjectable({
  id: "current-object-is-not-of-kind",
  injectionToken: currentObjectIsNotOfKindInjectionToken,
  lifecycle: { id: "transient" },
  instantiate: async (di, { kinds, tabId }) =>
    computed(() => {
      const api = getCurrentApi(di, tabId);

      // Not the plain opposite of the one above: with no API known both are false, so items that
      // depend on either stay away until the kind is certain.
      return api !== undefined && !isAmong(kinds, api);
    }),
});
