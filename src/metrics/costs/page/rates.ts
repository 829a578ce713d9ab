import { getPersistableMapInjectableBunch } from "#storage/persisted-state/persistables/contracts.ts";
import type { FetchedPrice } from "../node-pricer.ts";

/** Prices that were asked of a cloud for the nodes of a cluster, by `fetchedPriceKey`. */
export const fetchedPricesBunch = getPersistableMapInjectableBunch<
  string,
  FetchedPrice,
  [clusterId: string]
>()({ id: "fetched-prices" });

/** The rates that the user has set for a cluster, by the keys of node types and of fallback rates. */
export const rateOverridesBunch = getPersistableMapInjectableBunch<
  string,
  number,
  [clusterId: string]
>()({ id: "rate-overrides" });
