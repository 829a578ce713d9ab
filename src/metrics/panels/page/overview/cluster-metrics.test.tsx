/*
 * Checks that the metrics of a cluster end in a telling failure when no nodes are known, either
 * for lack of rights or because loading failed. The real computation and view state run in a
 * container whose other dependencies are substituted.
 */
import { computed } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { nodeStoreInjectionToken } from "#kube/kinds/node/node.ts";
import { errorsOfStoreInjectionToken } from "#kube/stores/contracts.ts";
import {
  metricsSourceInUseInjectionToken,
  requestClusterMetricsByNodeNamesInjectionToken,
} from "#metrics/sources/contracts.ts";
import { activeThemeInjectionToken } from "#settings/themes/contracts.ts";
import { followComputed } from "#testing/computed.ts";
import { substitute } from "#testing/overrides.ts";
import { NothingToMeasure } from "../nothing-to-measure.ts";
import { metricsViewStateInjectable } from "../view-state.ts";
import { clusterMetricsInjectable } from "./cluster-metrics.ts";

it.each([
  [false, [], "You have no right to list nodes"],
  [true, ["Failed to load nodes"], "Failed to load nodes"],
])(
  "says why nothing is known of nodes that can't be listed (%s)",
  async (mayBeListed, errors, reason) => {
    const di = createContainer("window");
    di.register(clusterMetricsInjectable, metricsViewStateInjectable);
    // No nodes in both cases, so only the right to list them and the errors make the difference.
    substitute(di, nodeStoreInjectionToken, { items: [], mayBeListed } as never);
    substitute(di, errorsOfStoreInjectionToken, () => errors);
    // Any object will do as the source. With one in use, the empty list of nodes is the only
    // reason to stop early.
    substitute(
      di,
      metricsSourceInUseInjectionToken,
      computed(() => ({}) as never),
    );
    substitute(di, computedMinuteIntervalInjectionToken, computed(() => 0) as never);
    substitute(
      di,
      activeThemeInjectionToken,
      computed(() => ({}) as never),
    );
    // Gives no function to call, so the test passes only if the computation returns before it
    // requests anything.
    substitute(di, requestClusterMetricsByNodeNamesInjectionToken, (() => undefined) as never);

    const seen = followComputed(di.inject(clusterMetricsInjectable, "one").value);

    // The computation is asynchronous and first has its pending value, hence the polling for the
    // latest one.
    await expect.poll(() => seen.at(-1)).toEqual(result.error(new NothingToMeasure(reason)));
  },
);
