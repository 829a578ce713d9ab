/*
 * Looks up what the Azure machine types of a cluster cost in Azure's public retail price list, and
 * stores the answers in the persisted prices of that cluster. A refresh lists the nodes, reduces
 * them to distinct pairs of region and type, asks for all of these at once, and then writes the
 * prices found in a single MobX action. A type without a price doesn't fail the refresh but is
 * reported with its reason. Each outcome is told to telemetry before it is returned.
 */
import { runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { nodeApiInjectionToken } from "#kube/kinds/node/node.ts";
import { getNodeFacts } from "../node-facts.ts";
import { fetchedPriceKey } from "../node-pricer.ts";
import { fetchedPricesBunch } from "./rates.ts";

type Sku = { readonly region: string; readonly instanceType: string };
/**
 * Both are per hour, as `readPrice` lets only hourly entries through.
 */
type Price = { readonly onDemand: number; readonly spot?: number };

/** An entry of the public price list. There are several for each type: with Windows, and on less reliable terms. */
type PriceItem = {
  readonly retailPrice: number;
  readonly productName: string;
  readonly skuName: string;
  readonly unitOfMeasure: string;
};

/**
 * Makes a string literal for the filter, in which a quote is escaped by doubling it: a'b becomes
 * 'a''b'. Otherwise a quote in a node's label would end the literal early.
 */
const quote = (text: string) => `'${text.replaceAll("'", "''")}'`;

/**
 * Of hourly entries "D2 v3" at 0.10, "D2 v3 Spot" at 0.02 and "D2 v3 Low Priority" at 0.03, it
 * returns 0.10 on demand and 0.02 for spot. If several entries fit, the first in the list wins.
 */
const readPrice = (items: readonly PriceItem[]): Result<Price, Error> => {
  const hourly = items.filter(
    ({ productName, skuName, unitOfMeasure }) =>
      unitOfMeasure === "1 Hour" &&
      !productName.includes("Windows") &&
      !skuName.includes("Low Priority"),
  );
  const spot = hourly.find(({ skuName }) => skuName.includes("Spot"))?.retailPrice;
  const onDemand = hourly.find(({ skuName }) => !skuName.includes("Spot"))?.retailPrice;

  // A spot price alone is not enough, and an empty list ends here too. Without a spot price the
  // key is left out altogether, while a price of 0 would be kept.
  return onDemand === undefined
    ? result.error(new Error("Azure lists no price for it"))
    : result.ok({ onDemand, ...(spot !== undefined && { spot }) });
};

export const fetchAzurePriceInjectable = make("fetch-azure-price", (di) => {
  const fetch = di.inject(fetchInjectionToken);

  return async ({ region, instanceType }: Sku): Promise<Result<Price>> => {
    const filter = [
      "serviceName eq 'Virtual Machines'",
      "priceType eq 'Consumption'",
      `armRegionName eq ${quote(region)}`,
      `armSkuName eq ${quote(instanceType)}`,
    ].join(" and ");
    // `URLSearchParams` encodes the spaces, quotes and dollar sign of the filter.
    const answer = await fetch(
      `https://prices.azure.com/api/retail/prices?${new URLSearchParams({ $filter: filter })}`,
    );
    // Fetching and parsing both give a `Result`, so a failed fetch is carried along and the one
    // check below covers both.
    const body = answer.isOk ? await answer.value.json() : answer;

    // A body without `Items` counts as an empty list, and so ends as an error about the price and
    // not as a crash.
    return body.isOk
      ? readPrice((body.value as { readonly Items?: readonly PriceItem[] }).Items ?? [])
      : body;
  };
});

export type Refreshed = {
  /**
   * Together with the length of `failed` this makes up the number of distinct types asked for, not
   * the number of nodes.
   */
  readonly fetched: number;
  readonly failed: readonly { readonly instanceType: string; readonly reason: string }[];
};

/** Asks Azure what the nodes of a cluster cost today. */
export const refreshAzurePricesInjectable = getInjectable({
  id: "refresh-azure-prices",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const nodes = di.inject(nodeApiInjectionToken, clusterId);
    const fetchPrice = di.inject(fetchAzurePriceInjectable);
    const tellTelemetry = di.inject(tellTelemetryInjectionToken);

    const refresh = async (): Promise<Result<Refreshed, Error>> => {
      const listed = await nodes.listV2();

      if (!listed.isOk) {
        return result.error(
          new Error(
            `Could not list the cluster's nodes to see which SKUs to price: ${formatUnknownError(listed.error)}`,
          ),
        );
      }

      // Keyed by cloud, region and type, so ten nodes of one type in one region lead to one
      // request. Nodes of other clouds, or without a known region or type, drop out.
      const skus = new Map(
        listed.value
          .map(getNodeFacts)
          .flatMap(({ cloud, region, instanceType }) =>
            cloud === "azure" && region && instanceType
              ? [[fetchedPriceKey(cloud, region, instanceType), { region, instanceType }] as const]
              : [],
          ),
      );

      if (skus.size === 0) {
        return result.error(new Error("This cluster has no Azure nodes to fetch prices for"));
      }

      // A failed lookup is a value here and doesn't reject, so one unknown type can't discard the
      // answers for the others. The key travels along for the writing below.
      const [answers, prices] = await Promise.all([
        Promise.all(
          [...skus].map(async ([key, sku]) => ({ key, sku, price: await fetchPrice(sku) })),
        ),
        di.inject(fetchedPricesBunch.persistable, clusterId),
      ]);
      // The day in UTC, without the time.
      const fetchedAt = new Date().toISOString().slice(0, 10);

      // Code after an `await` runs outside any action, so it needs its own. Observers see all the
      // new prices at once. A type that failed isn't touched and keeps the price of an earlier
      // refresh, if it has one.
      runInAction(() => {
        for (const { key, price } of answers) {
          if (price.isOk) {
            prices.set(key, { ...price.value, fetchedAt });
          }
        }
      });

      const failed = answers.flatMap(({ sku, price }) =>
        price.isOk
          ? []
          : [{ instanceType: sku.instanceType, reason: formatUnknownError(price.error) }],
      );

      // Still a success when some types have no price: of five types with two failed, `fetched` is
      // 3.
      return result.ok({ fetched: answers.length - failed.length, failed });
    };

    return async () => {
      const outcome = await refresh();

      // Tells how many types were priced or not, but neither their names nor the reasons.
      tellTelemetry({
        name: "cluster",
        userInteraction: true,
        ...(outcome.isOk
          ? {
              action: "refresh-azure-prices-success",
              params: {
                clusterId,
                fetched: outcome.value.fetched,
                notPriced: outcome.value.failed.length,
              },
            }
          : { action: "refresh-azure-prices-error", params: { clusterId } }),
      });

      return outcome;
    };
  },
});
