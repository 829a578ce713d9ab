/*
 * Follows two pods of one cluster through the real injectables, with the clock, the source and the
 * request replaced. One request succeeds and the other fails, which shows that a failure is logged
 * and leaves its pod out without spoiling the map for the rest.
 */
import { computed, observe, when } from "mobx";
import { expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import {
  metricsSourceInUseInjectionToken,
  requestPodMetricsInjectionToken,
} from "#metrics/sources/contracts.ts";
import { getPodsMetricsInjectable, podMetricsInjectable } from "./pod-metrics.ts";

it("gives the metrics of the pods that are measured, by their uids", async () => {
  const logWarning = vi.fn();
  const di = createContainer("window");
  di.register(
    getPodsMetricsInjectable,
    podMetricsInjectable,
    provide(computedMinuteIntervalInjectionToken, () => computed(() => 0)),
    provide(logWarningInjectionToken, () => logWarning),
    getInjectable2({
      id: "source",
      injectionToken: metricsSourceInUseInjectionToken,
      // Only has to be something truthy: without a source no request would be made.
      instantiate: () => () => computed(() => ({ id: "some-source" }) as never),
    }),
    getInjectable2({
      id: "request",
      injectionToken: requestPodMetricsInjectionToken,
      // The answer carries the request itself, so the expectation below can check what was asked.
      instantiate: () => () => async (request) =>
        request.name === "web"
          ? result.ok({ request } as never)
          : result.error(new Error("no such pod")),
    }),
  );
  const pods = ["web", "gone"].map((name) => ({
    metadata: { name, namespace: "shop", uid: `uid-of-${name}` },
  }));
  const metrics = di.inject(getPodsMetricsInjectable, "one")(pods as unknown as readonly Pod[]);
  // Keeps the computed observed while the answers arrive; MobX caches nothing for a computed that
  // nobody observes.
  const stop = observe(metrics, () => {});
  // Only "web" can fill the map, as the request for "gone" fails.
  await when(() => metrics.get().size > 0);
  stop();

  // The request holds neither the cluster id, to which it is already bound, nor a selector, which
  // goes only with a container.
  expect([...metrics.get()]).toEqual([
    ["uid-of-web", { request: { name: "web", namespace: "shop", params: { range: 3600 } } }],
  ]);
  expect(logWarning).toHaveBeenCalledExactlyOnceWith(
    "Failed to request pod metrics",
    new Error("no such pod"),
  );
});
