import { prometheusDetailsInjectionToken } from "#catalog/clusters/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { asNonReactive, asReactive } from "#core/utilities/reactive/reactive.ts";
import {
  getPersistableMapInjectableBunch,
  getPersistableValueInjectableBunch,
} from "#storage/persisted-state/persistables/contracts.ts";
import { costProviderInjectionToken } from "../contracts.ts";
import { type CostSourceChoice, detectCostSource } from "../detect-cost-source.ts";

/** The id of a provider, "auto" or "off". */
export const costSourcePreferenceBunch = getPersistableValueInjectableBunch<
  string,
  [clusterId: string]
>()({ id: "cost-source", defaultValue: { instantiate: () => async () => "auto" } });

/** Where providers are reached that can't be found, by their ids. */
export const costAddressesBunch = getPersistableMapInjectableBunch<
  string,
  string,
  [clusterId: string]
>()({ id: "cost-addresses" });

export const costProvidersInjectable = getInjectable({
  id: "cost-providers",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) =>
    orderByOrderNumber(di.injectMany(costProviderInjectionToken, clusterId)),
});

/** Finds out who tells the costs of a cluster, as the user has chosen. */
export const findCostSourceInjectable = getInjectable({
  id: "find-cost-source",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => async (): Promise<CostSourceChoice> => {
    const [preference, addresses] = await Promise.all([
      di.inject(costSourcePreferenceBunch.persistable, clusterId),
      di.inject(costAddressesBunch.persistable, clusterId),
    ]);

    return detectCostSource(di.inject(costProvidersInjectable, clusterId), {
      preference: asNonReactive(preference),
      addresses: Object.fromEntries(addresses),
    });
  },
});

/** The source that tells the costs of a cluster. Nothing until that is found out. */
export const costSourceInjectable = getInjectable({
  id: "cost-source",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const preference = asReactive(di.inject(costSourcePreferenceBunch.persistable, clusterId));
    const addresses = asReactive(di.inject(costAddressesBunch.persistable, clusterId));
    const [prometheus] = di.injectMany(prometheusDetailsInjectionToken, clusterId);
    const findCostSource = di.inject(findCostSourceInjectable, clusterId);

    return asyncComputed({
      getValueFromObservedPromise: async (): Promise<CostSourceChoice | undefined> => {
        // Another choice may find another one, and so may another Prometheus.
        prometheus?.get();
        const isKnown = preference.get()?.get() && addresses.get()?.toJSON();

        return isKnown ? findCostSource() : undefined;
      },
      betweenUpdates: "show-latest-value",
    });
  },
});
