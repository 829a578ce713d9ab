/*
 * Fetches the allocation and the trend of a cluster's costs from its detected provider and keeps
 * the last answer at hand. The cost source, the persisted time window, both maps of rates and a
 * five-minute clock feed one async computation, which asks the provider again when one of them
 * changes. A second computed spreads the idle costs over that answer, so switching this on or off
 * needs no new request.
 */
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { computedIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { getPersistableValueInjectableBunch } from "#storage/persisted-state/persistables/contracts.ts";
import type { CostAllocation, CostTrend, CostWindow } from "../contracts.ts";
import { shareIdle, shareIdleOfTrend } from "../share-idle.ts";
import { costSourceInjectable } from "./cost-source.ts";
import { fetchedPricesBunch, rateOverridesBunch } from "./rates.ts";

/** The time that the user looks at the costs of a cluster for. */
export const costWindowBunch = getPersistableValueInjectableBunch<
  CostWindow,
  [clusterId: string]
>()({ id: "window", defaultValue: { instantiate: () => async () => "24h" as const } });

/** Whether namespaces carry what is idle. */
export const idleIsSharedBunch = getPersistableValueInjectableBunch<boolean, [clusterId: string]>()(
  { id: "idle-is-shared", defaultValue: { instantiate: () => async () => false } },
);

export type CostFigures = { readonly allocation: CostAllocation; readonly trend: CostTrend };

/** In milliseconds. */
const pause = 5 * 60_000;

/** The costs of a cluster for the chosen time. Nothing while nobody is known who tells them. */
export const costFiguresInjectable = getInjectable({
  id: "cost-figures",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const source = di.inject(costSourceInjectable, clusterId);
    const window = asReactive(di.inject(costWindowBunch.persistable, clusterId));
    const idleIsShared = asReactive(di.inject(idleIsSharedBunch.persistable, clusterId));
    const overrides = asReactive(di.inject(rateOverridesBunch.persistable, clusterId));
    const fetchedPrices = asReactive(di.inject(fetchedPricesBunch.persistable, clusterId));
    const clock = di.inject(computedIntervalInjectionToken, pause);

    const figures = asyncComputed({
      // MobX tracks what is read synchronously, before the first await. Whatever should cause a
      // new fetch therefore has to be read up here, and above the early return, so that it stays a
      // dependency while nothing is fetched.
      getValueFromObservedPromise: async (): Promise<Result<CostFigures, Error> | undefined> => {
        const choice = source.value.get();
        const chosen = window.get()?.get();
        // The value itself is not used. Reading it makes the fetch run again after each interval
        // of 5 * 60,000 ms.
        clock.get();
        // New rates make new costs.
        overrides.get()?.toJSON();
        fetchedPrices.get()?.toJSON();

        if (choice?.status !== "detected" || !chosen) {
          return undefined;
        }

        const { provider, handle } = choice;
        const [allocation, trend] = await Promise.all([
          provider.fetchAllocation(handle, chosen),
          provider.fetchTrend(handle, chosen),
        ]);

        // A failed allocation is handed on as it is, even if the trend failed as well. With a good
        // allocation, a failed trend still makes the whole result a failure, so the two are shown
        // together or not at all.
        return allocation.isOk
          ? result.map(trend, (value) => ({ allocation: allocation.value, trend: value }))
          : allocation;
      },
      betweenUpdates: "show-latest-value",
    });

    return {
      ...figures,
      value: computed(() => {
        const latest = figures.value.get();

        // Without an answer, or while the switch is not loaded yet, the latest value passes
        // through unchanged.
        return latest && idleIsShared.get()?.get()
          ? result.map(latest, ({ allocation, trend }) => ({
              allocation: shareIdle(allocation),
              trend: shareIdleOfTrend(trend),
            }))
          : latest;
      }),
    };
  },
});
