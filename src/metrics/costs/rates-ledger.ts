/*
 * Works out what the nodes of a cluster cost and where each rate comes from. Nodes are first
 * grouped by their rate key, and the ledger then prices one node per group and multiplies by the
 * count. Everything here is computed from the arguments, so the caller can run it again whenever
 * rates change.
 */
import { maxBy, sumBy } from "es-toolkit";
import { getOrInsert } from "#core/utilities/collections/maps.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { bytesOfGib } from "./estimate-allocation.ts";
import type { NodeFacts } from "./node-facts.ts";
import {
  defaultFallbackRates,
  type FallbackRateKey,
  type FetchedPrices,
  fallbackRateKeys,
  fetchedPriceKey,
  getNodePricer,
  hourlyKeyPrefix,
  nodeTypeRateKey,
  type PriceCatalogue,
  type RateOverrides,
  type RateSource,
} from "./node-pricer.ts";

export const hoursOfMonth = 730;

/** Nodes that cost the same. */
type NodeGroup = {
  readonly key: string;
  readonly facts: NodeFacts;
  readonly count: number;
};

export type RateRow = {
  readonly key: string;
  readonly label: string;
  readonly detail: string;
  readonly count: number;
  readonly cpuCores: number;
  readonly ramGib: number;
  readonly hourly: number;
  readonly source: RateSource;
  /** What it would be without the user's own rate. */
  readonly listedHourly: number;
  readonly listedSource: RateSource;
};

type FallbackRow = {
  readonly key: FallbackRateKey;
  readonly value: number;
  readonly defaultValue: number;
  readonly isOverridden: boolean;
};

/** At which rates the nodes of a cluster are priced. */
export type RatesLedger = {
  readonly rows: readonly RateRow[];
  readonly fallbacks: readonly FallbackRow[];
  readonly summary: {
    readonly hourly: number;
    readonly monthly: number;
    readonly nodes: number;
    /** How many rates are the user's own. */
    readonly overrides: number;
  };
  readonly bundled: readonly { readonly cloud: string; readonly generatedAt: string }[];
  readonly fetchedAt: string | undefined;
  readonly hasAzureNodes: boolean;
};

/**
 * The first node of a group speaks for all of it, so its facts give the label and the details.
 * Groups keep the order in which their keys first appear. Three nodes with one key give a single
 * group with a count of 3.
 */
export const groupNodes = (nodes: readonly NodeFacts[]): readonly NodeGroup[] => {
  const groups = new Map<string, NodeFacts[]>();

  for (const facts of nodes) {
    getOrInsert(groups, nodeTypeRateKey(facts), []).push(facts);
  }

  // No list in the map is empty, but the type of the first element allows undefined, hence the
  // check.
  return [...groups].flatMap(([key, [facts, ...others]]) =>
    facts ? [{ key, facts, count: others.length + 1 }] : [],
  );
};

/**
 * Rounds to one decimal: 15.46 becomes 154.6, then 155, then 15.5.
 */
const toGib = (bytes: number) => Math.round((bytes / bytesOfGib) * 10) / 10;

/**
 * Conditions that do not hold leave false or undefined behind, which the filter drops. An arm node
 * without GPU or region reads "4 vCPU · 16 GiB · arm".
 */
const describe = ({ cpuCores, ramBytes, gpus, isArm, isSpot, region }: NodeFacts) =>
  [
    `${cpuCores} vCPU`,
    `${toGib(ramBytes)} GiB`,
    gpus > 0 && `${gpus} GPU`,
    isArm && "arm",
    isSpot && "spot",
    region,
  ]
    .filter(Boolean)
    .join(" · ");

export const toRatesLedger = ({
  groups,
  catalogues,
  fetched,
  overrides = new Map(),
}: {
  readonly groups: readonly NodeGroup[];
  readonly catalogues: readonly PriceCatalogue[];
  readonly fetched?: FetchedPrices | undefined;
  readonly overrides?: RateOverrides | undefined;
}): RatesLedger => {
  const getRates = getNodePricer({ catalogues, fetched, overrides });
  // Leaves out the user's hourly rates of node types but keeps his fallback rates. The listed
  // price of an unknown type can therefore still rest on a fallback that he has set.
  const getListedRates = getNodePricer({
    catalogues,
    fetched,
    overrides: new Map([...overrides].filter(([key]) => !key.startsWith(hourlyKeyPrefix))),
  });

  const rows = groups.map(({ key, facts, count }): RateRow => {
    const { hourly, source } = getRates(facts);
    const listed = getListedRates(facts);

    return {
      key,
      label: facts.instanceType ?? "Unknown type",
      detail: describe(facts),
      count,
      cpuCores: facts.cpuCores,
      ramGib: toGib(facts.ramBytes),
      hourly,
      source,
      listedHourly: listed.hourly,
      listedSource: listed.source,
    };
  });

  // An override of 0 holds, since ?? gives way to the default for a missing value alone.
  const fallbacks = fallbackRateKeys.map((key) => ({
    key,
    value: overrides.get(key) ?? defaultFallbackRates[key],
    defaultValue: defaultFallbackRates[key],
    isOverridden: overrides.has(key),
  }));

  // Three nodes at 0.10 and two at 0.25 make 0.80 per hour, and 0.80 * 730 = 584 per month.
  const hourly = sumBy(rows, (row) => row.count * row.hourly);
  const clouds = new Set(groups.map(({ facts }) => facts.cloud));

  // Looks up just the types that the cluster has now, so prices kept for types that are gone do
  // not affect the date. Without any match, maxBy gives undefined.
  const fetchDates = groups
    .map(({ facts: { cloud, region, instanceType } }) =>
      cloud && region && instanceType
        ? fetched?.get(fetchedPriceKey(cloud, region, instanceType))?.fetchedAt
        : undefined,
    )
    .filter(isDefined);

  // The count of overrides is taken from the rows, so a rate for a node type without nodes is not
  // included. Catalogues are named if the cluster has nodes of their cloud.
  return {
    rows,
    fallbacks,
    summary: {
      hourly,
      monthly: hourly * hoursOfMonth,
      nodes: sumBy(rows, ({ count }) => count),
      overrides:
        rows.filter(({ source }) => source.kind === "override").length +
        fallbacks.filter(({ isOverridden }) => isOverridden).length,
    },
    bundled: catalogues.flatMap(({ cloud, generatedAt }) =>
      generatedAt && clouds.has(cloud as never) ? [{ cloud, generatedAt }] : [],
    ),
    fetchedAt: maxBy(fetchDates, (date) => Date.parse(date)),
    hasAzureNodes: clouds.has("azure"),
  };
};
