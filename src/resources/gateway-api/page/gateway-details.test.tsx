/*
 * Checks in a browser that the listeners of a gateway show where they come from when a listener
 * set adds some. The index of listener sets and the action that opens details are replaced by
 * fixed injectables, so neither stores nor a cluster are needed.
 */
import { computed } from "mobx";
import { Suspense } from "react";
import { expect, it } from "vitest";
import { page } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { Gateway } from "#kube/kinds/gateway-api/gateway.ts";
import { ListenerSet } from "#kube/kinds/gateway-api/listener-set.ts";
import { showKubeObjectDetailsPanelInjectionToken } from "#resources/details/contracts.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { GatewayListenersDetailItem, listenerSetsOfGateway } from "./gateway-details.tsx";

const getListener = (name: string) => ({ name, port: 80, protocol: "HTTP" });

const feature = getFeature({
  id: "gateway",
  register: (di) =>
    di.register(
      getInjectable({
        id: "listener-sets",
        injectionToken: listenerSetsOfGateway.forInjectionToken,
        // Mirrors the shape of the real index: a function that gives a computed value, which the
        // component reads with get().
        instantiate: async () => () =>
          computed(() => [
            new ListenerSet({
              metadata: { name: "shop", namespace: "a" },
              spec: { parentRef: { name: "gw" }, listeners: [getListener("added")] },
            }),
          ]),
      }),
      getInjectable({
        id: "show-details",
        injectionToken: showKubeObjectDetailsPanelInjectionToken,
        instantiate: async () => async () => {},
      }),
    ),
});

it("tells of the listeners that a listener set adds to a gateway where they come from", async () => {
  const gateway = new Gateway({
    metadata: { name: "gw", namespace: "a" },
    spec: { gatewayClassName: "some", listeners: [getListener("own")] },
  });

  // The injectables are created asynchronously, so Suspense covers the time until they are ready.
  await renderElements(
    <Suspense>
      <GatewayListenersDetailItem object={gateway} clusterId="some" tabId="some" />
    </Suspense>,
    feature,
  );

  // This waits until the text appears, so it must come before the count below, which looks just
  // once.
  await expect.element(page.getByText("ListenerSet a/shop")).toBeVisible();
  // Two listeners are shown but only "added" has a source; the gateway's "own" must not name one.
  expect(page.getByText("Source").elements()).toHaveLength(1);
});
