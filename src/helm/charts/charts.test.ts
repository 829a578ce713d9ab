/*
 * Tests how charts are checked, how an index is parsed and sorted, and how the manager caches
 * indexes and asks helm. The manager gets mocks for the file system and for helm, so no program
 * runs and no index file is needed. Each test changes only the mock whose answer matters to it.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { type Result, result } from "#core/utilities/results/result.ts";
import { HelmChart } from "./contracts.ts";
import { HelmChartManager } from "./main/chart-manager.ts";
import { type ChartsOfRepository, parseIndex } from "./main/parse-index.ts";

/**
 * Has just the fields that a chart can't do without.
 */
const entry = { apiVersion: "v2", name: "nginx", version: "1.0.0", repo: "stable" };

it.each([
  ["what is missing", {}, { keywords: [], maintainers: [], icon: "", deprecated: false }],
  ["a field that nobody knows", { condition: "x" }, { name: "nginx" }],
  ["values without quotes", { appVersion: 2, keywords: null }, { appVersion: "2", keywords: [] }],
])("takes a chart with %s", (_, fields, expected) => {
  // Keeps the output quiet and records the calls, as only unknown fields may cause a warning.
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  onTestFinished(() => warn.mockRestore());

  expect(HelmChart.create({ ...entry, ...fields }).data).toMatchObject(expected);
  expect(warn.mock.calls.map(([message]) => message)).toEqual(
    "condition" in fields ? ["HelmChart data has unexpected fields"] : [],
  );
});

// The unknown field `condition` causes a warning but must not appear in the error.
it("refuses what is no chart, and tells only what is wrong with it", () => {
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  onTestFinished(() => warn.mockRestore());
  const data = { ...entry, condition: "x", keywords: 3 };

  // Problems are joined by ". ", so a text without a dot holds exactly one.
  expect(() => HelmChart.create(data)).toThrow(/^"keywords": [^.]+$/);
  expect(HelmChart.create(data, { onError: "log" })).toBeUndefined();
});

it("reads an index as helm does", () => {
  // Without quotes, 1.10 would be the number 1.1 to a common YAML parser. The entries have no
  // `apiVersion` of their own and take the one of the index.
  const charts = parseIndex(`
apiVersion: v1
entries:
  nginx:
  - { name: nginx, version: 1.9.0, appVersion: 1.10, deprecated: true }
  - { name: nginx, version: 2.0.0-rc.1 }
  - { name: nginx, version: 1.10.0 }
  - { name: nginx, version: none }
  empty: []
`);
  const { latest, json = "" } = charts.get("nginx") ?? {};

  // `empty` has no version left, so it gets no key at all.
  expect([...charts.keys()]).toEqual(["nginx"]);
  expect(latest).toEqual({ apiVersion: "v1", name: "nginx", version: "1.10.0" });
  // 1.10.0 precedes 1.9.0 because versions are compared by number, not as text. The prerelease
  // comes last although 2.0.0 is the highest, and "none" is dropped as no version.
  expect(JSON.parse(json)).toMatchObject([
    { version: "1.10.0" },
    { version: "1.9.0", appVersion: "1.10", deprecated: true },
    { version: "2.0.0-rc.1" },
  ]);
  // Fails for want of an `apiVersion`, not because there are no entries.
  expect(() => parseIndex("entries: {}")).toThrow("Helm Cache file does not parse correctly");
});

/**
 * The smallest index with one version of nginx, in the shape that `parseIndex` returns.
 */
const toIndex = (version: string): ChartsOfRepository =>
  new Map([["nginx", { latest: { version }, json: JSON.stringify([{ version }]) }]]);

/**
 * Makes a manager with an empty cache, a file written at time 1 and an index with version "1". The
 * argument overrides fields of the repository.
 */
const createManager = (repository = {}) => {
  const stat = vi.fn(async (): Promise<Result<{ mtimeMs: number }>> => result.ok({ mtimeMs: 1 }));
  const readIndex = vi.fn(async (): Promise<Result<ChartsOfRepository>> => result.ok(toIndex("1")));
  const execHelm = vi.fn(async () => "");
  const logger = { error: vi.fn(), warn: vi.fn() };
  const manager = new HelmChartManager(
    { stat, readIndex, execHelm, logger, cache: new Map() },
    {
      name: "stable",
      url: "https://example.com",
      cacheFilePath: "/index.yaml",
      username: "",
      password: "",
      insecureSkipTlsVerify: false,
      caFile: "",
      keyFile: "",
      certFile: "",
      ...repository,
    },
  );

  return { manager, stat, readIndex, execHelm, logger };
};

it("reads an index once for each time that it was written", async () => {
  const { manager, stat, readIndex, logger } = createManager();
  const readVersions = () => manager.chartVersions("nginx");

  // Fills the cache; the next call finds the same time, 1, and reads nothing.
  await readVersions();
  expect(await readVersions()).toEqual([{ version: "1" }]);
  // A file that can't be examined doesn't make the cached index old.
  stat.mockResolvedValueOnce(result.error(new Error("ENOENT")));
  expect(await readVersions()).toEqual([{ version: "1" }]);
  expect(readIndex).toHaveBeenCalledOnce();

  // 2 is later than the cached 1, so the index is read again, and this time that fails.
  stat.mockResolvedValue(result.ok({ mtimeMs: 2 }));
  readIndex.mockResolvedValueOnce(result.error(new Error("no YAML")));
  // The failed read is logged and gives no charts, not the older ones.
  expect(await readVersions()).toBeUndefined();
  expect(logger.error).toHaveBeenCalledOnce();

  // The failure left time 1 in the cache, so this call tries again without a newer file.
  readIndex.mockResolvedValue(result.ok(toIndex("2")));
  expect(await readVersions()).toEqual([{ version: "2" }]);
});

// The last column counts log entries, errors and warnings together: incomplete or empty output
// warns, broken YAML is an error.
it.each([
  ["name: nginx\nversion: 1.0.0", [{ name: "nginx", version: "1.0.0", appVersion: "" }], 0],
  ["name: nginx", undefined, 1],
  ["", undefined, 1],
  ["a: [", undefined, 1],
])("finds in a registry what helm tells by %j", async (output, expected, complaints) => {
  const url = "oci://example.com/charts/nginx";
  // For a registry the reference itself stands where others have the path of a cached index.
  const { manager, execHelm, logger } = createManager({ url, cacheFilePath: url });
  execHelm.mockResolvedValue(output);
  const versions = await manager.chartVersions("nginx");

  // Compares only the named fields, since `created` depends on the clock.
  expect(versions).toEqual(expected && [expect.objectContaining(expected[0])]);
  expect(logger.error.mock.calls.length + logger.warn.mock.calls.length).toBe(complaints);
  await manager.getReadme("nginx", "1.0.0");
  // The chart is named by its reference, not as "stable/nginx".
  expect(execHelm).toHaveBeenLastCalledWith(["show", "readme", url, "--version", "1.0.0"]);
});
