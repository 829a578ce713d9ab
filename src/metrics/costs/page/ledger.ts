/*
 * Lists the nodes of a cluster, groups them by type and prices the groups with the bundled
 * catalogues, the fetched prices and the user's own rates. The listing is async and reads no
 * observable, while the pricing is a plain computed on top of it. A changed rate thus prices the
 * known groups anew without listing the nodes again.
 */
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { nodeApiInjectionToken } from "#kube/kinds/node/node.ts";
import { getNodeFacts } from "../node-facts.ts";
import { groupNodes, type RatesLedger, toRatesLedger } from "../rates-ledger.ts";
import { fetchedPricesBunch, rateOverridesBunch } from "./rates.ts";

/** At which rates the estimate prices the nodes of a cluster. Nothing while that is worked out. */
export const ratesLedgerInjectable = getInjectable({
  id: "cost-rates-ledger",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const api = di.inject(nodeApiInjectionToken, clusterId);
    const fetched = asReactive(di.inject(fetchedPricesBunch.persistable, clusterId));
    const overrides = asReactive(di.inject(rateOverridesBunch.persistable, clusterId));

    const nodes = asyncComputed({
      getValueFromObservedPromise: async () => {
        // The catalogues are imported on demand, next to the listing, so that loading this module
        // does not pull them in.
        const [listed, { priceCatalogues }] = await Promise.all([
          api.listV2(),
          import("./price-catalogues.ts"),
        ]);

        return result.map(listed, (found) => ({
          groups: groupNodes(found.map(getNodeFacts)),
          catalogues: priceCatalogues,
        }));
      },
    });

    return computed((): Result<RatesLedger, string> | undefined => {
      const priced = nodes.value.get();
      const ownRates = overrides.get();

      // The user's rates must be loaded before a ledger appears, or it would briefly show list
      // prices in their place. The fetched prices may still be undefined here, and the ledger then
      // does without them. Errors become text for the panel.
      return (
        priced &&
        ownRates &&
        result.mapError(formatUnknownError)(
          result.map(priced, (known) =>
            toRatesLedger({ ...known, fetched: fetched.get(), overrides: ownRates }),
          ),
        )
      );
    });
  },
});
