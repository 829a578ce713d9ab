/*
 * Checks how a link to an object becomes an API path, with the real opener in a container whose
 * cluster connection and details panel are replaced. Links are made by toKubeResourceHref, so
 * writing and parsing are tested together.
 */
import { expect, it, vi } from "vitest";
import { connectClusterForLinkInjectionToken } from "#catalog/clusters/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { getKubeResourceKindBunch } from "#kube/kind-registry/lookups/contracts.ts";
import { showKubeDetailsPanelWithAutoDetectionInjectionToken } from "#resources/details/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { openKubeDetailsPanelByHrefInjectionToken, toKubeResourceHref } from "./contracts.ts";
import { openKubeDetailsPanelByHrefInjectable } from "./page/kube-resource-link.tsx";

/**
 * A custom kind that isn't registered, and without a plural name, so nothing tells the opener
 * which path to use.
 */
const widget = { clusterId: "one", kind: "Widget", apiVersion: "acme.io/v1", name: "a" };

it("opens the details of what a link names, and says when there is no such kind", async () => {
  const showDetails = vi.fn(async () => {});
  const di = createContainer("window");
  di.register(
    openKubeDetailsPanelByHrefInjectable,
    getKubeResourceKindBunch("Pod", "/api/v1/pods", true),
    getInjectable2({
      id: "show-details",
      injectionToken: showKubeDetailsPanelWithAutoDetectionInjectionToken,
      // The opener awaits what it injects before it calls it, hence the async function that gives
      // the mock.
      instantiate: () => async () => showDetails,
    }) as never,
  );
  substitute(di, connectClusterForLinkInjectionToken, async () => true);
  const open = (link: Parameters<typeof toKubeResourceHref>[0]) =>
    di.inject(openKubeDetailsPanelByHrefInjectionToken)(toKubeResourceHref(link));

  // The failure has to come before the panel is asked for anything, which the next line confirms.
  await expect(open(widget)).rejects.toThrow('Kubernetes has no kind "Widget"');
  expect(showDetails).not.toHaveBeenCalled();

  await open({ ...widget, pluralResourceName: "widgets" });
  // Pod is registered above, so it needs no plural name, and the namespace goes into the path
  // before "pods".
  await open({ ...widget, kind: "Pod", apiVersion: "v1", namespace: "shop" });
  expect(showDetails.mock.calls).toEqual([
    ["/apis/acme.io/v1/widgets/a"],
    ["/api/v1/namespaces/shop/pods/a"],
  ]);
});
