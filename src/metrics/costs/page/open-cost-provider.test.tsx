/*
 * Checks that OpenCost is found by a user who may not list services across the whole cluster. The
 * real provider and the real service finding run together in a container, and just the cluster's
 * permissions and the fetching of JSON are substituted. One allowed namespace has the service, one
 * is empty and one refuses, so detection has to get past the last two.
 */
import { observable } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  clusterAllowedNamespacesInjectionToken,
  clusterIsGlobalWatchEnabledInjectionToken,
} from "#kube/clusters/contracts.ts";
import { kubeFetchJsonInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { findingServicesFeature } from "#metrics/services/feature.ts";
import { substitute } from "#testing/overrides.ts";
import { costProviderInjectionToken } from "../contracts.ts";
import * as openCostProvider from "./open-cost-provider.ts";

const openCost = {
  metadata: { name: "opencost", namespace: "costs" },
  spec: { ports: [{ port: 9003 }] },
};

/**
 * Stands in for the cluster's API. A path that is missing here, such as that of "gone", is
 * answered with an error.
 */
const servicesByPath: Readonly<Record<string, readonly object[]>> = {
  "/api/v1/namespaces/costs/services": [openCost],
  "/api/v1/namespaces/shop/services": [],
};

it("is found by users who may list services in some namespaces only", async () => {
  const di = createContainer("window");
  registerFeature(
    di,
    getFeature({
      id: "open-cost",
      register: (feature) => registerInjectablesFromModules(feature, [openCostProvider]),
      dependencies: [findingServicesFeature],
    }),
  );
  substitute(di, clusterIsGlobalWatchEnabledInjectionToken, observable.box(false));
  substitute(di, clusterAllowedNamespacesInjectionToken, observable.box(["shop", "costs", "gone"]));
  substitute(di, kubeFetchJsonInjectionToken, async (address: string) => {
    // The query is cut off before the lookup, so the label selector plays no part in which
    // services come back.
    const items = servicesByPath[address.split("?")[0] ?? ""];

    return items ? result.ok({ items }) : result.error(new Error("forbidden"));
  });

  const [provider] = di.injectMany(costProviderInjectionToken, "some-cluster");

  // Port 9003 serves the API at its root, so nothing follows "proxy" in the handle.
  expect(await provider?.detect()).toEqual({
    isOk: true,
    value: "costs/services/opencost:9003/proxy",
  });
});
