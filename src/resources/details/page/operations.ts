/*
 * Reads and changes which object the details panel of a tab shows. The shared state is the
 * collection of panels by tab id: the functions of a tab set its entry, and those of a cluster
 * first look for a fitting tab. References are turned into links by the cluster's API manager
 * before anything is shown. Changes of the panels come back through a listener, which tells the
 * handlers for showing and hiding.
 */
import { computed } from "mobx";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import { type ClusterTab, clusterTabLifecycle } from "#kube/namespaces/contracts.ts";
import type { ObjectReference } from "#kube/stores/api-manager.ts";
import { apiManagerInjectionToken } from "#kube/stores/contracts.ts";
import {
  detailsPanelsInjectionToken,
  onDetailsPanelChangeInjectionToken,
  presentDetailsPanelInjectionToken,
} from "#resources/details/panels/contracts.ts";
import {
  kubernetesResourceKindTabDataReactiveInjectionToken,
  showEphemeralTabInjectionToken,
} from "#resources/tabs/contracts.ts";
import { selectedTabIdForSiblingsInjectionToken } from "#workspace/main-view/contracts.ts";
import {
  hideKubeDetailsPanelWithAutoDetectionInjectionToken,
  hideKubeObjectDetailsPanelInjectionToken,
  onHideKubeDetailsPanelInjectionToken,
  onShowKubeDetailsPanelInjectionToken,
  openKubeResourceDetailsPanelInjectionToken,
  type ShownKubeObject,
  selfLinkOfKubeObjectInDetailsPanelInjectionToken,
  showKubeDetailsPanelForRefInjectionToken,
  showKubeDetailsPanelForRefWithAutoDetectionInjectionToken,
  showKubeDetailsPanelWithAutoDetectionInjectionToken,
  showKubeObjectDetailsPanelInjectionToken,
  toggleKubeObjectDetailsPanelInjectionToken,
} from "../contracts.ts";
import { getObjectOfPanel, toPanel } from "./shown-object.ts";

/**
 * Instances are kept by key, here a tab's id and below a cluster's. Both are plain strings, so the
 * type checker does not notice when one is passed for the other.
 */
const ofTab = getKeyedSingletonLifecycle<string>();
const ofCluster = getKeyedSingletonLifecycle<string>();

export const selfLinkOfKubeObjectInDetailsPanelInjectable = getInjectable({
  id: "self-link-of-kube-object-in-details-panel",
  injectionToken: selfLinkOfKubeObjectInDetailsPanelInjectionToken,
  lifecycle: ofTab,
  instantiate: (di, tabId: string) => {
    const panels = di.inject(detailsPanelsInjectionToken);

    // Undefined for a tab without a panel and for one whose panel shows something else than an
    // object.
    return computed(() => getObjectOfPanel(panels.get(tabId)));
  },
});

export const showKubeObjectDetailsPanelInjectable = getInjectable({
  id: "show-kube-object-details-panel",
  injectionToken: showKubeObjectDetailsPanelInjectionToken,
  lifecycle: ofTab,
  instantiate: async (di, tabId: string) => {
    const panels = di.inject(detailsPanelsInjectionToken);

    // Takes just the two fields, so that nothing else a caller's object carries ends up in the
    // params of the panel.
    return ({ clusterId, selfLink }: ShownKubeObject) =>
      panels.set(tabId, toPanel({ clusterId, selfLink }));
  },
});

export const hideKubeObjectDetailsPanelInjectable = getInjectable({
  id: "hide-kube-object-details-panel",
  injectionToken: hideKubeObjectDetailsPanelInjectionToken,
  lifecycle: ofTab,
  instantiate: async (di, tabId: string) => {
    const panels = di.inject(detailsPanelsInjectionToken);

    // Clears the tab's panel whatever it shows, unlike the variant with auto-detection, which
    // looks at the object first.
    return () => panels.set(tabId, undefined);
  },
});

export const toggleKubeObjectDetailsPanelInjectable = getInjectable({
  id: "toggle-kube-object-details-panel",
  injectionToken: toggleKubeObjectDetailsPanelInjectionToken,
  lifecycle: ofTab,
  instantiate: async (di, tabId: string) => {
    const panels = di.inject(detailsPanelsInjectionToken);

    return ({ clusterId, selfLink }: ShownKubeObject) => {
      // Read at each call and not once for the instance, since the panel may have changed between
      // two calls.
      const shown = getObjectOfPanel(panels.get(tabId));
      // The cluster counts as well as the link, because two clusters can have an object at the
      // same path. If "/api/v1/namespaces/a/pods/web" is shown for one cluster, toggling that path
      // for another replaces the panel instead of closing it.
      const isShown = shown?.clusterId === clusterId && shown.selfLink === selfLink;

      return panels.set(tabId, isShown ? undefined : toPanel({ clusterId, selfLink }));
    };
  },
});

/**
 * Waits for the API manager once. The lookup it returns is synchronous, so callers can turn a
 * reference into a link without waiting again.
 */
const getLookupOfLinks = async (di: Di, clusterId: string) => {
  const apiManager = await di.inject(apiManagerInjectionToken, { clusterId });

  return (reference: ObjectReference) => apiManager.lookupApiLink(reference);
};

export const showKubeDetailsPanelForRefInjectable = getInjectable({
  id: "show-kube-details-panel-for-ref",
  injectionToken: showKubeDetailsPanelForRefInjectionToken,
  lifecycle: clusterTabLifecycle,
  instantiate: async (di, { clusterId, tabId }: ClusterTab) => {
    // Both waits belong to the creation of the instance. A later call looks up the link and sets
    // the panel straight away.
    const lookupLink = await getLookupOfLinks(di, clusterId);
    const show = await di.inject(showKubeObjectDetailsPanelInjectionToken, tabId);

    return (reference: ObjectReference) => show({ clusterId, selfLink: lookupLink(reference) });
  },
});

/** The tab in front, if it shows a page of the cluster. */
const getTabOfCluster = async (di: Di, clusterId: string) => {
  const tabId = await di.inject(selectedTabIdForSiblingsInjectionToken)();
  // Without a selected tab, the page is just as falsy as the id, and the data of a tab is never
  // asked for.
  const page = tabId && di.inject(kubernetesResourceKindTabDataReactiveInjectionToken, tabId).get();

  // A tab of another cluster counts as none, so its panel is neither replaced nor hidden from
  // here.
  return page && page.clusterId === clusterId ? tabId : undefined;
};

export const showKubeDetailsPanelWithAutoDetectionInjectable = getInjectable({
  id: "show-kube-details-panel-with-auto-detection",
  injectionToken: showKubeDetailsPanelWithAutoDetectionInjectionToken,
  lifecycle: ofCluster,
  instantiate: async (di, clusterId: string) => async (selfLink: string) => {
    // Checked before any tab is touched, so a link that is no path of an object does not leave a
    // new tab behind.
    const resource = expectDefined(
      toResourcePath(selfLink),
      `Tried to show the details of "${selfLink}", which is no path of an object.`,
    );
    const showTab = await di.inject(showEphemeralTabInjectionToken);
    // A new tab is opened only if the selected one does not show this cluster. With a page of
    // cluster "a" in front, an object of "a" appears beside it, while one of "b" gets an ephemeral
    // tab for its resource.
    const tabId =
      (await getTabOfCluster(di, clusterId)) ?? (await showTab({ clusterId, resource }));
    // The function for showing belongs to one tab, so it can be injected only after the tab is
    // settled.
    const show = await di.inject(showKubeObjectDetailsPanelInjectionToken, tabId);

    await show({ clusterId, selfLink });
  },
});

export const showKubeDetailsPanelForRefWithAutoDetectionInjectable = getInjectable({
  id: "show-kube-details-panel-for-ref-with-auto-detection",
  injectionToken: showKubeDetailsPanelForRefWithAutoDetectionInjectionToken,
  lifecycle: ofCluster,
  instantiate: async (di, clusterId: string) => {
    const lookupLink = await getLookupOfLinks(di, clusterId);
    const show = await di.inject(showKubeDetailsPanelWithAutoDetectionInjectionToken, clusterId);

    // Only the link is worked out here. The choice of the tab is left to the function that takes
    // links.
    return (reference: ObjectReference) => show(lookupLink(reference));
  },
});

export const hideKubeDetailsPanelWithAutoDetectionInjectable = getInjectable({
  id: "hide-kube-details-panel-with-auto-detection",
  injectionToken: hideKubeDetailsPanelWithAutoDetectionInjectionToken,
  lifecycle: ofCluster,
  instantiate: async (di, clusterId: string) => {
    const panels = di.inject(detailsPanelsInjectionToken);

    return async (selfLink?: string) => {
      // Looked up at each call, as the user may have changed tabs since the instance was made.
      const tabId = await getTabOfCluster(di, clusterId);
      const shown = tabId && getObjectOfPanel(panels.get(tabId));

      // Without a link, whatever object is shown gets hidden. With one, the panel closes only if
      // it still shows that object: a call for pod "a" leaves the panel alone when the user has
      // moved on to pod "b".
      if (tabId && shown && (selfLink === undefined || shown.selfLink === selfLink)) {
        await panels.set(tabId, undefined);
      }
    };
  },
});

export const openKubeResourceDetailsPanelInjectable = getInjectable({
  id: "open-kube-resource-details-panel",
  injectionToken: openKubeResourceDetailsPanelInjectionToken,
  // No tab is chosen here. The panel is handed over as a whole, and whoever presents it decides on
  // the place.
  instantiate:
    (di) =>
    async ({ clusterId, kind, apiVersion, ref }) => {
      const lookupLink = await getLookupOfLinks(di, clusterId);
      const selfLink = lookupLink({ kind, apiVersion, ...ref });

      await di.inject(presentDetailsPanelInjectionToken)(toPanel({ clusterId, selfLink }));
    },
});

/** Tells of panels that show objects, however they came and went. */
export const tellOfKubeObjectPanelsInjectable = getInjectable({
  id: "tell-of-kube-object-panels",
  injectionToken: onDetailsPanelChangeInjectionToken,
  instantiate:
    (di) =>
    async ({ tabId, before, now }) => {
      // The events carry the resource of the tab's page, so for a tab without such data no handler
      // is told.
      const page = di.inject(kubernetesResourceKindTabDataReactiveInjectionToken, tabId).get();
      const shown = getObjectOfPanel(now);
      // Hiding counts only when the tab has no panel afterwards. Going from object "a" to "b"
      // tells of showing "b" alone, and closing "b" then tells of hiding it. At most one of the
      // two is therefore set in a call.
      const hidden = now ? undefined : getObjectOfPanel(before);

      for (const [object, handlersToken] of [
        [shown, onShowKubeDetailsPanelInjectionToken],
        [hidden, onHideKubeDetailsPanelInjectionToken],
      ] as const) {
        if (object && page) {
          const event = { ...object, resource: page.resource, tabId };
          // The handlers run side by side and are all waited for. If one rejects, so does the
          // whole call.
          await Promise.all(di.injectMany(handlersToken).map((handle) => handle(event)));
        }
      }
    },
});
