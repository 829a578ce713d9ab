/*
 * Checks that the command palette has pages to offer before a cluster has told anything about
 * itself. The container gets a chosen cluster, a discovery that never answers and no page
 * descriptors, so the entries have to come from the standard paths.
 */
import { computed } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { discoverApiResourcesInjectionToken } from "#kube/discovery/contracts.ts";
import { entitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";
import { currentClusterIdInjectionToken } from "#workspace/main-view/contracts.ts";
import { clusterPagesInPaletteInjectable } from "./palette-entries.ts";

it("offers the lists of the chosen cluster while that still connects", () => {
  const di = createContainer("test");
  const lifecycle = getKeyedSingletonLifecycle<string>();
  di.register(
    clusterPagesInPaletteInjectable,
    provide(currentClusterIdInjectionToken, () => computed(() => "prod")),
    getInjectable({
      id: "cluster-name",
      injectionToken: clusterDisplayNameInjectionToken,
      lifecycle,
      instantiate: (_, clusterId) => computed(() => clusterId),
    }),
    getInjectable({
      id: "no-answer-yet",
      injectionToken: discoverApiResourcesInjectionToken,
      lifecycle,
      // A promise that never settles keeps the discovery without an answer, so the entries must
      // not wait for their aliases.
      instantiate: () => () => new Promise<never>(() => {}) as never,
    }),
    getInjectable({
      id: "no-pages-yet",
      injectionToken: entitiesWithKindInjectionToken,
      lifecycle: getKeyedSingletonLifecycle(),
      // Both descriptor kinds give an empty list, which is what makes the source fall back to the
      // standard paths.
      instantiate: () => computed(() => []) as never,
    }),
  );

  const entries = di.inject(clusterPagesInPaletteInjectable).getEntries().get();

  // "prod" is the id of the cluster, as the substitute for its display name hands the id back.
  expect(entries).toContainEqual(
    expect.objectContaining({ title: "Deployments", detail: "prod", isView: true }),
  );
});
