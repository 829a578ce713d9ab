/*
 * Makes a function that gives a node its hourly price, the rates for a core and a GiB, and where
 * these come from. A price set for the node type goes first, then a fetched or bundled list price,
 * and last the rates by parts. A price for a whole node is shared out between cores and memory in
 * the proportion of the default rates. Overrides and fetched prices are found by text keys, so
 * whoever fills those maps has to build the keys with the functions here.
 */
import { clamp } from "es-toolkit";
import { bytesOfGib, type NodeRates } from "./estimate-allocation.ts";
import type { NodeFacts } from "./node-facts.ts";

/** List prices of a cloud: for each region "Standard_D16_v5=0.96,0.177408;…", the second one that of spot nodes. */
export type PriceCatalogue = {
  readonly cloud: string;
  /** "2026-09-14" */
  readonly generatedAt?: string;
  readonly regions: Readonly<Record<string, string>>;
};

type Price = { readonly onDemand: number; readonly spot?: number | undefined };

/** With the day on which it was fetched. */
export type FetchedPrice = Price & { readonly fetchedAt: string };
export type FetchedPrices = ReadonlyMap<string, FetchedPrice>;

/** The rates that the user has set, by the keys below. */
export type RateOverrides = ReadonlyMap<string, number>;

export type RateSource =
  | { readonly kind: "override" | "default" }
  | { readonly kind: "fetched"; readonly cloud: string; readonly fetchedAt: string }
  | { readonly kind: "bundled"; readonly cloud: string; readonly generatedAt: string };

type PricedRates = NodeRates & {
  /** For the whole node. */
  readonly hourly: number;
  readonly source: RateSource;
};

type NodePricer = (facts: NodeFacts) => PricedRates;

/**
 * The order of the parts is fixed: "aws", "eu-west-1" and "m5.large" give
 * "aws/eu-west-1/m5.large".
 */
export const fetchedPriceKey = (cloud: string, region: string, instanceType: string): string =>
  [cloud, region, instanceType].join("/");

/** "4c-16g", "8c-31.4g-arm-1gpu" */
export const sizeOf = ({ cpuCores, ramBytes, isArm, gpus }: NodeFacts): string =>
  [
    `${cpuCores}c`,
    `${Math.round((ramBytes / bytesOfGib) * 10) / 10}g`,
    ...(isArm ? ["arm"] : []),
    ...(gpus > 0 ? [`${gpus}gpu`] : []),
  ].join("-");

export const hourlyKeyPrefix = "hourly:";

/** The same for all nodes that cost the same. */
export const nodeTypeRateKey = (facts: NodeFacts): string => {
  const { cloud = "", region = "", instanceType = sizeOf(facts), isSpot } = facts;

  return `${hourlyKeyPrefix}${[cloud, region, instanceType, isSpot ? "spot" : "on-demand"].join("/")}`;
};

/**
 * This and the memory rate are also the weights in splitHourly, so changing them shifts how list
 * prices and overrides are shared out.
 */
const defaultCpuRate = 0.031611;
const defaultRamRate = 0.004237;
/**
 * Enters through the discount alone: 1 - 0.006655 / 0.031611 is about 0.79, which is then taken
 * off memory and GPUs as well.
 */
const spotCpuRate = 0.006655;
const armDiscount = 0.2;

/** The rates of nodes that no list knows, by the parts that they are made of. */
export const defaultFallbackRates = {
  "cpu-per-core-hour": defaultCpuRate,
  "ram-per-gib-hour": defaultRamRate,
  "gpu-per-hour": 0.95,
  "spot-discount": 1 - spotCpuRate / defaultCpuRate,
};

export type FallbackRateKey = keyof typeof defaultFallbackRates;

export const fallbackRateKeys = Object.keys(defaultFallbackRates) as readonly FallbackRateKey[];

/**
 * A single key set by the user is enough for isOverridden, and with it for nodes priced by their
 * parts to name the override as their source.
 */
export const getFallbackRates = (overrides: RateOverrides | undefined) => {
  const get = (key: FallbackRateKey) => overrides?.get(key) ?? defaultFallbackRates[key];

  return {
    cpuPerCoreHour: get("cpu-per-core-hour"),
    ramPerGibHour: get("ram-per-gib-hour"),
    gpuPerHour: get("gpu-per-hour"),
    // Somebody may have meant per cent.
    spotDiscount: clamp(get("spot-discount"), 0, 1),
    isOverridden: fallbackRateKeys.some((key) => overrides?.has(key) ?? false),
  };
};

/** Shares the price of a node out among its cores and its memory. */
const splitHourly = (hourly: number, { cpuCores, ramBytes }: NodeFacts) => {
  // Cores and memory must both be above 0, as they are divisors. For 4 cores and 16 GiB the
  // weights are 0.126444 and 0.067792, so of an hourly 0.20 about 65% falls to the cores, or
  // 0.0325 for one, and the two rates multiplied out give 0.20 again.
  const gib = ramBytes / bytesOfGib;
  const cpu = cpuCores * defaultCpuRate;
  const ram = gib * defaultRamRate;

  return {
    hourly,
    cpuPerCoreHour: (hourly * cpu) / (cpu + ram) / cpuCores,
    ramPerGibHour: (hourly * ram) / (cpu + ram) / gib,
  };
};

const decodeRegion = (text: string): ReadonlyMap<string, Price> =>
  new Map(
    text.split(";").flatMap((entry) => {
      const [type, prices = ""] = entry.split("=", 2);
      // An entry without a type or a finite first price is dropped, such as the empty one after a
      // closing semicolon. A lacking second price is left out of the result, so that the spot
      // discount can take its place later.
      const [onDemand = Number.NaN, spot = Number.NaN] = prices.split(",").map(Number.parseFloat);

      return type && Number.isFinite(onDemand)
        ? [[type, Number.isNaN(spot) ? { onDemand } : { onDemand, spot }] as const]
        : [];
    }),
  );

const getCatalogueLookup = ({ regions }: PriceCatalogue) => {
  const decoded = new Map<string, ReadonlyMap<string, Price>>();

  return (region: string, instanceType: string): Price | undefined => {
    const text = regions[region];

    // A region is decoded when first asked for and then kept, since a catalogue may hold many that
    // no node is in.
    if (text !== undefined && !decoded.has(region)) {
      decoded.set(region, decodeRegion(text));
    }

    return decoded.get(region)?.get(instanceType);
  };
};

type Options = {
  readonly catalogues: readonly PriceCatalogue[];
  readonly fetched?: FetchedPrices | undefined;
  readonly overrides?: RateOverrides | undefined;
};

/** Prices nodes: by what the user has set, else by the latest list price, else by their parts. */
export const getNodePricer = ({ catalogues, fetched, overrides }: Options): NodePricer => {
  const fallback = getFallbackRates(overrides);

  // A catalogue without a day is skipped, because its age could not be compared with that of a
  // fetched price. Of two for the same cloud, the later in the list wins.
  const lookups = new Map(
    catalogues.flatMap((catalogue) =>
      catalogue.generatedAt
        ? [
            [
              catalogue.cloud,
              { generatedAt: catalogue.generatedAt, find: getCatalogueLookup(catalogue) },
            ] as const,
          ]
        : [],
    ),
  );

  const listedPriceOf = ({ cloud, region, instanceType }: NodeFacts) => {
    if (!cloud || !region || !instanceType) {
      return undefined;
    }

    const catalogue = lookups.get(cloud);
    const bundled = catalogue?.find(region, instanceType);
    const own = fetched?.get(fetchedPriceKey(cloud, region, instanceType));
    // Days are compared as text, which follows the calendar when written year first, with padded
    // months and days. On the same day the fetched price wins.
    const isOwnLater = !catalogue || (own && own.fetchedAt >= catalogue.generatedAt);

    // An older fetched price still serves where the catalogue does not know the type or region.
    if (own && (isOwnLater || !bundled)) {
      const source: RateSource = { kind: "fetched", cloud, fetchedAt: own.fetchedAt };

      return { price: own, source };
    }

    if (catalogue && bundled) {
      const source: RateSource = { kind: "bundled", cloud, generatedAt: catalogue.generatedAt };

      return { price: bundled, source };
    }

    return undefined;
  };

  const ratesFromFallback = (facts: NodeFacts): PricedRates => {
    const { cpuCores, ramBytes, gpus, isArm, isSpot } = facts;
    const spotFactor = isSpot ? 1 - fallback.spotDiscount : 1;
    // An ARM spot node at the default rates pays 0.8 × 0.21, about 0.17 of the full rates. GPUs
    // below get the spot factor but not the ARM one.
    const factor = (isArm ? 1 - armDiscount : 1) * spotFactor;
    const cpuPerCoreHour = fallback.cpuPerCoreHour * factor;
    const ramPerGibHour = fallback.ramPerGibHour * factor;
    const hourly =
      cpuCores * cpuPerCoreHour +
      (ramBytes / bytesOfGib) * ramPerGibHour +
      gpus * fallback.gpuPerHour * spotFactor;

    // The result has no rate for GPUs, so their cost is spread over cores and memory, and the two
    // rates still add up to the hourly price. Without cores or memory there is nothing to spread
    // it over, and the plain rates stay.
    return {
      ...(gpus > 0 && cpuCores > 0 && ramBytes > 0
        ? splitHourly(hourly, facts)
        : { hourly, cpuPerCoreHour, ramPerGibHour }),
      source: { kind: fallback.isOverridden ? "override" : "default" },
    };
  };

  return (facts) => {
    // Must come before the override and the list price, since splitHourly would divide by 0.
    if (facts.cpuCores <= 0 || facts.ramBytes <= 0) {
      return ratesFromFallback(facts);
    }

    const override = overrides?.get(nodeTypeRateKey(facts));

    // Compared with undefined, so that a price of 0 set by the user holds.
    if (override !== undefined) {
      return { ...splitHourly(override, facts), source: { kind: "override" } };
    }

    const listed = listedPriceOf(facts);

    if (!listed) {
      return ratesFromFallback(facts);
    }

    // A list price without one for spot nodes gets the fallback discount: 0.96 on demand becomes
    // about 0.20 by default.
    const { onDemand, spot = onDemand * (1 - fallback.spotDiscount) } = listed.price;

    return {
      ...splitHourly(facts.isSpot ? spot : onDemand, facts),
      source: listed.source,
    };
  };
};
