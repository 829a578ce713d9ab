/*
 * Keeps the mark in the navigator on the entry of the selected tab's page. From the tab id it gets
 * the page data, finds the entity with the same cluster and path, and hands over that entity's
 * uid. It runs from the loading of the application until its closing.
 */
import { reaction } from "mobx";
import { markInNavigatorInjectionToken } from "#catalog/navigator/contracts.ts";
import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import {
  isAnyKubernetesResourceDescriptor,
  kubernetesGenericCrdResourceDescriptorKind,
  kubernetesResourceDescriptorKind,
} from "#kube/clusters/entities/contracts.ts";
import { entitiesWithKindInjectionToken, entityApiVersion } from "#kube/entities/contracts.ts";
import { selectedTabIdReactiveInjectionToken } from "#workspace/main-view/contracts.ts";
import { kubernetesResourceKindTabDataReactiveInjectionToken } from "../contracts.ts";

/** The navigator says where the user is, also when a tab, a link or the command palette has led there. */
export const markingPageInNavigator = getTemporalStartableStoppable({
  id: "mark-page-in-navigator",
  tags: [applicationWindowOnly],
  getStartAndGetStopper: (di) => () => {
    const tabId = di.inject(selectedTabIdReactiveInjectionToken);
    // Built-in and custom pages are entities of two kinds, so both lists have to be searched.
    const pagesOfClusters = [
      kubernetesResourceDescriptorKind,
      kubernetesGenericCrdResourceDescriptorKind,
    ].map((kind) =>
      di.inject(entitiesWithKindInjectionToken, { apiVersion: entityApiVersion, kind }),
    );

    // Read inside the reaction, so a page whose entity appears only later is marked as soon as it
    // does.
    const getUid = () => {
      const id = tabId.get();
      const shown = id && di.inject(kubernetesResourceKindTabDataReactiveInjectionToken, id).get();

      return (
        shown &&
        pagesOfClusters
          .flatMap((pages) => pages.get())
          .filter(isAnyKubernetesResourceDescriptor)
          .find(({ spec }) => spec.clusterId === shown.clusterId && spec.path === shown.resource)
          ?.metadata.uid
      );
    };

    // An empty tab id becomes `undefined`, as does a page without an entity, so the mark is handed
    // one value for "nowhere". The returned disposer serves as the stopper.
    return reaction(() => getUid() || undefined, di.inject(markInNavigatorInjectionToken), {
      fireImmediately: true,
    });
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
