/*
 * Tests the costs from raw series of usage to the finished briefing. One small set of usage, with
 * two namespaces on two nodes over two hours, serves the tests of the estimate and of the
 * briefing, so a change to it alters the expected sums in both. The other tests build their own
 * nodes, price lists and providers, and check how a node is priced, which provider is chosen and
 * how the answer of OpenCost is read.
 */
import { describe, expect, it } from "vitest";
import { Node } from "#kube/kinds/node/node.ts";
import type { PrometheusSeries } from "#metrics/resource-metrics/contracts.ts";
import type { CostProvider } from "./contracts.ts";
import { toCostBriefing } from "./cost-briefing.ts";
import { detectCostSource } from "./detect-cost-source.ts";
import { bytesOfGib, estimateAllocation } from "./estimate-allocation.ts";
import { getEstimatedCostProvider } from "./estimated-provider.ts";
import { getNodeFacts } from "./node-facts.ts";
import { getFallbackRates, getNodePricer, nodeTypeRateKey } from "./node-pricer.ts";
import { toAllocationObservations, type UsageSeries } from "./observations.ts";
import { readAllocation, readTrend } from "./open-cost.ts";
import { groupNodes, toRatesLedger } from "./rates-ledger.ts";
import { shareIdle, shareIdleOfTrend } from "./share-idle.ts";

/**
 * In seconds, as the times in the series are.
 */
const hour = 3_600;

/**
 * Takes the times in hours and turns them into seconds, so that [2, "1"] stands for the value 1 at
 * 7,200.
 */
const series = (
  metric: PrometheusSeries["metric"],
  ...values: readonly (readonly [hour: number, value: string])[]
): PrometheusSeries => ({
  metric,
  values: values.map(([time, value]) => [time * hour, value]),
});

const web = { namespace: "web", node: "old" };
const jobs = { namespace: "jobs", node: "new" };

/** In the second hour a node has taken the place of another, and gone after three quarters of it. */
const usage: UsageSeries = {
  cpuRequests: [series(web, [1, "1"]), series(jobs, [2, "2"])],
  cpuUsage: [series(web, [1, "2"]), series(jobs, [2, "1"])],
  ramRequests: [],
  ramUsage: [series(web, [1, String(bytesOfGib)], [2, "NaN"])],
  cpuCapacity: [series({ node: "old" }, [1, "4"]), series({ node: "new" }, [2, "4"])],
  ramCapacity: [series({ node: "old" }, [1, String(4 * bytesOfGib)])],
  nodePresence: [series({ node: "old" }, [1, "1"]), series({ node: "new" }, [2, "0.75"])],
};

/**
 * The two steps end at the first and the second hour, so the buckets start at 0 and at one hour.
 */
const observe = (dataSince?: number) =>
  toAllocationObservations({
    window: "24h",
    step: "1h",
    range: { start: hour, end: 2 * hour, step: hour },
    series: usage,
    dataSince,
  });

/**
 * The same for every node, and round enough to check the sums by hand: a core costs 1 and a GiB
 * 0.5 an hour.
 */
const getRates = () => ({ cpuPerCoreHour: 1, ramPerGibHour: 0.5 });

describe("the estimate", () => {
  // Web uses 2 cores though it requests 1, and jobs requests 2 though it uses 1, so both are
  // billed for 2. With its GiB, web comes to 2 + 0.5 = 2.5. Idle are 3 cores and 3 GiB, which
  // makes 3 + 1.5 = 4.5.
  it("bills namespaces for what they request or use, and the rest as idle", () => {
    const { allocation, trend } = estimateAllocation(observe(), getRates);

    // web: 2 cores and 1 GiB for an hour; jobs: 2 cores; idle: 2 + 1 cores and 3 GiB
    expect(allocation.namespaces.map(({ namespace, totalCost }) => [namespace, totalCost])).toEqual(
      [
        ["__idle__", 4.5],
        ["web", 2.5],
        ["jobs", 2],
      ],
    );
    expect(allocation.totalCost).toBe(9);
    // Web and jobs together use 2 + 1 core-hours and request 1 + 2, hence 1. No memory is
    // requested, so there is no ratio for it.
    expect(allocation.efficiency).toEqual({ cpu: 1, ram: undefined });
    // In the second hour the node is there for three quarters: 4 cores count as 3, of which jobs
    // takes 2 and 1 is idle. The "NaN" of web leaves no trace in that bucket.
    expect(trend.buckets).toEqual([
      { startedAt: 0, costByNamespace: { web: 2.5, __idle__: 3.5 } },
      { startedAt: hour * 1_000, costByNamespace: { jobs: 2, __idle__: 1 } },
    ]);
  });

  // The data starts in the middle of the second hour. The first hour drops out, and half of the
  // second remains: (2 + 1) * 0.5 = 1.5.
  it("counts only the time from which there is data", () => {
    const { allocation } = estimateAllocation(observe(1.5 * hour), getRates);

    expect(allocation.totalCost).toBe(1.5);
  });

  // The idle 4.5 equals what both namespaces cost together, so each of them doubles: 2.5 to 5 and
  // 2 to 4. In the first hour web is alone and carries all of it, 2.5 + 3.5 = 6.
  it("has namespaces carry what is idle, if the user wants that", () => {
    const { allocation, trend } = estimateAllocation(observe(), getRates);
    const shared = shareIdle(allocation);

    expect(shared.namespaces.map(({ totalCost }) => totalCost)).toEqual([5, 4]);
    expect(shareIdleOfTrend(trend).buckets[0]?.costByNamespace).toEqual({ web: 6 });
  });
});

// The usage of 0.25 is spread over a full hour, of which only half has data. Set against the
// request of 1 as it stands, it would give 0.25. The expected 0.5 needs it to be related to the
// half hour: 0.25 / 0.5 = 0.5 cores.
it("knows how much is used before the first hour is over", async () => {
  const end = 48 * hour;
  const at = (value: number, metric = {}) => [{ metric, values: [[end, String(value)]] as const }];
  const ofPods = { namespace: "web", node: "a" };
  const answers = [
    ["timestamp", at(end - hour / 2)],
    // Half a core for half an hour
    ["container_cpu", at(0.25, ofPods)],
    [`requests{resource="cpu"`, at(1, ofPods)],
  ] as const;

  const provider = getEstimatedCostProvider({
    clusterId: "some-cluster",
    // The first answer whose part occurs in the query is given, and a query that matches none gets
    // an empty list. A change to the wording of the queries can thus make this test fail.
    queryPrometheusRange: async (_clusterId, query) =>
      answers.find(([part]) => query.includes(part))?.[1] ?? [],
    prometheusIsConfigured: {} as never,
    listNodes: async () => ({ isOk: true, value: [] }),
    getPriceCatalogues: async () => [],
    getFetchedPrices: async () => new Map(),
    getRateOverrides: async () => new Map(),
    now: () => end * 1_000,
  });

  expect(await provider.fetchAllocation("", "24h")).toMatchObject({
    value: { efficiency: { cpu: 0.5 } },
  });
});

/**
 * Goes through a real Node, so the reading of labels, provider id and capacity is tested along
 * with the prices. Without other wishes a node has 4 cores and 16 GiB.
 */
const getNode = (
  labels: Readonly<Record<string, string>>,
  providerID = "",
  capacity: object = { cpu: "4", memory: "16Gi" },
) =>
  getNodeFacts(
    new Node({ metadata: { name: "a", labels }, spec: { providerID }, status: { capacity } }),
  );

const typed = (instanceType: string, region: string) => ({
  "node.kubernetes.io/instance-type": instanceType,
  "topology.kubernetes.io/region": region,
});
const spot = { "kubernetes.azure.com/scalesetpriority": "spot" };

const azureNode = getNode(typed("D4", "eastus"), "azure://x");
const azureSpotNode = getNode({ ...typed("D4", "eastus"), ...spot }, "azure://x");
const awsSpotNode = getNode(
  { ...typed("m5", "eu"), "karpenter.sh/capacity-type": "spot" },
  "aws:///x",
);

/**
 * After the type comes its list price, and after a comma the one for spot nodes. D4 has both,
 * while m5 has only the first, so that the case with the usual discount can be tested.
 */
const catalogues = [
  { cloud: "azure", generatedAt: "2026-09-14", regions: { eastus: "D2=0.1;D4=0.2,0.05" } },
  { cloud: "aws", generatedAt: "2026-09-14", regions: { eu: "m5=1" } },
];

/**
 * The key has to be cloud, region and type, as the nodes above have them, or the fetched price
 * isn't found.
 */
const fetchedOn = (fetchedAt: string) =>
  new Map([["azure/eastus/D4", { onDemand: 0.3, fetchedAt }]]);

// Each case gives the node, what is known besides the catalogues, the price for an hour and the
// kind of source it has to come from. A price fetched on the day of the catalogue wins over it,
// one from the day before doesn't, and the user's own rate wins over both.
describe("the price of a node", () => {
  it.each([
    ["its list price", azureNode, {}, 0.2, "bundled"],
    ["the list price of spot nodes", azureSpotNode, {}, 0.05, "bundled"],
    ["the usual discount on its list price", awsSpotNode, {}, 0.006655 / 0.031611, "bundled"],
    [
      "a price that was fetched later",
      azureNode,
      { fetched: fetchedOn("2026-09-14") },
      0.3,
      "fetched",
    ],
    [
      "not one that was fetched before",
      azureNode,
      { fetched: fetchedOn("2026-09-13") },
      0.2,
      "bundled",
    ],
    [
      "the user's own rate first",
      azureNode,
      { overrides: new Map([[nodeTypeRateKey(azureNode), 7]]), fetched: fetchedOn("2027-01-01") },
      7,
      "override",
    ],
    [
      "that of its parts where no list has it",
      getNode({ "kubernetes.io/arch": "arm64" }),
      {},
      0.1553888,
      "default",
    ],
    [
      "nothing where it has no size",
      getNode(typed("D4", "eastus"), "azure://x", {}),
      {},
      0,
      "default",
    ],
  ])("is %s", (_, facts, options, hourly, kind) => {
    const rates = getNodePricer({ catalogues, ...options })(facts);

    expect(rates.hourly).toBeCloseTo(hourly, 7);
    expect(rates.source.kind).toBe(kind);
    // The rates for cores and memory have to add up to the price of the whole node again, as the
    // estimate bills by these two. For a node without a size both sides are 0.
    expect(
      facts.cpuCores * rates.cpuPerCoreHour + (facts.ramBytes / bytesOfGib) * rates.ramPerGibHour,
    ).toBeCloseTo(hourly, 7);
  });

  // A discount of more than the whole price would make the price negative, so 80 is cut down to 1.
  it("is never below nothing, whatever the discount", () => {
    const { spotDiscount } = getFallbackRates(new Map([["spot-discount", 80]]));

    expect(spotDiscount).toBe(1);
  });

  // The two equal nodes share a row with a count of 2, and their one rate counts as one override,
  // although it applies to both. The list price of 0.2 stays visible beside the 7.
  it("is told for each type, beside what it would be without the user's rates", () => {
    const ledger = toRatesLedger({
      groups: groupNodes([azureNode, azureNode, awsSpotNode]),
      catalogues,
      overrides: new Map([[nodeTypeRateKey(azureNode), 7]]),
    });

    expect(ledger.rows[0]).toMatchObject({ label: "D4", count: 2, hourly: 7, listedHourly: 0.2 });
    expect(ledger.summary).toMatchObject({ nodes: 3, overrides: 1 });
    expect(ledger.hasAzureNodes).toBe(true);
  });
});

/**
 * The cast hides that the other members are absent. That suffices here, as the choice of a source
 * reads only the id, the name, the address and detect.
 */
const getProvider = (
  id: string,
  detect: CostProvider["detect"],
  more: Partial<CostProvider> = {},
) => ({ id, displayName: id, detect, ...more }) as CostProvider;

describe("the source of costs", () => {
  const none = getProvider("none", async () => ({ isOk: true, value: undefined }));
  // Rejects instead of resolving to an error result, which has to end as a failure of this
  // provider and not of the whole search.
  const broken = getProvider("broken", () => Promise.reject(new Error("no answer")));
  // Answers later than the second one on purpose: the order of the list has to decide, not the
  // speed of the answer.
  const first = getProvider("first", async () => {
    await new Promise((resolve) => setTimeout(resolve, 10));

    return { isOk: true, value: "a" };
  });
  const second = getProvider("second", async () => ({ isOk: true, value: "b" }));
  // Would fail if it were asked. Its case below can pass only because the address given by the
  // user makes asking needless.
  const addressed = getProvider("addressed", broken.detect, {
    address: { label: "", placeholder: "" },
  });

  it.each([
    ["auto", [none, broken, first, second], { status: "detected", provider: first, handle: "a" }],
    ["second", [first, second], { status: "detected", provider: second, handle: "b" }],
    ["auto", [none, broken], { status: "failed", errorMessage: "no answer" }],
    ["auto", [none], { status: "not-detected" }],
    ["gone", [first], { status: "not-detected", candidates: [{ outcome: "not-asked" }] }],
    ["off", [first], { status: "off" }],
    ["addressed", [addressed], { status: "detected", handle: "http://costs" }],
  ])("is found for the choice %s", async (preference, providers, expected) => {
    // The address is passed in all cases, but has an effect only where the provider of that id is
    // chosen.
    const choice = await detectCostSource(providers, {
      preference,
      addresses: { addressed: "http://costs" },
    });

    expect(choice).toMatchObject(expected);
  });
});

it("reads what OpenCost has measured", () => {
  const getAllocation = (name: string, cpuCost: number, more = {}) => ({
    name,
    start: "2027-01-01T00:00:00Z",
    cpuCost,
    ramCost: 1,
    pvCost: 0.5,
    networkCost: 0,
    totalCost: cpuCost + 1.5,
    ...more,
  });
  // The null is an entry without data, which has to be skipped: it adds nothing to the sums and
  // makes no bucket.
  const answer = {
    data: [
      {
        __idle__: getAllocation("__idle__", 1),
        web: getAllocation("web", 2, { cpuEfficiency: 0.5 }),
        jobs: getAllocation("jobs", 6, { cpuEfficiency: 0.1 }),
      },
      null,
    ],
  };

  const { namespaces, totalCost, efficiency } = readAllocation(answer, "24h");

  expect(namespaces.map(({ namespace }) => namespace)).toEqual(["jobs", "web", "__idle__"]);
  expect(namespaces.at(-1)).toMatchObject({ isIdle: true });
  expect(totalCost).toBe(13.5);
  // Weighted by the cost of the cores: (2 * 0.5 + 6 * 0.1) / 8 = 0.2. The idle entry has no
  // efficiency and stays out of it.
  expect(efficiency?.cpu).toBeCloseTo(0.2);
  expect(readTrend(answer, "24h").buckets).toEqual([
    {
      startedAt: Date.UTC(2027, 0, 1),
      costByNamespace: { __idle__: 2.5, web: 3.5, jobs: 7.5 },
    },
  ]);
});

// Runs the estimate and the briefing together. Web uses 2 cores of 1 requested, hence 200%, and
// requests no memory, which is told in words instead of a number.
it("tells an outsider what there is to know", () => {
  const { text } = toCostBriefing({
    allocation: estimateAllocation(observe(), getRates).allocation,
    provider: {
      id: "estimated",
      displayName: "Ostrel",
      figures: { kind: "estimated", qualifier: "at list prices", explanation: "Roughly." },
    },
  });

  expect(text).toContain(
    "Estimated by Ostrel over the last 24 hours, in USD, at list prices. Roughly.",
  );
  expect(text).toContain("requested by nothing: $4.50 (50% of the total)");
  expect(text).toContain("| web | $2.50 | $2.00 | $0.50 | $0.00 | $0.00 | 200% | no requests |");
});
