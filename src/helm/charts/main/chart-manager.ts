/*
 * Gives the charts of one repository, from one of two sources. For an ordinary repository it reads
 * the index file that helm has cached, and keeps the parsed index until the file is newer. For an
 * OCI registry it asks helm about the single chart at the reference, each time anew. Both end in
 * the same map, from which `chartVersions` takes its answer. Readmes and values come straight from
 * helm. Failures to list charts are logged and give an empty map, while those of readmes and
 * values reach the caller.
 */
import { isString } from "es-toolkit";
import { make } from "#core/container/injectable.ts";
import { type Logger, loggerInjectionToken } from "#core/logging/contracts.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { runHelmInjectionToken, toArgument } from "#helm/program/main/contracts.ts";
import { type HelmRepository, isOciRepo } from "#helm/repositories/contracts.ts";
import { getAccessArguments } from "#helm/repositories/main/contracts.ts";
import { statInjectable } from "#storage/file-system/contracts.ts";
import type { ChartEntry, ChartsOfRepository } from "./parse-index.ts";
import { readIndexInjectable } from "./read-index.ts";

/**
 * `mtimeMs` is the time of the file from before it was read.
 */
type CachedIndex = { readonly data: ChartsOfRepository; readonly mtimeMs: number };

/**
 * Plain functions, so that a manager can run without a file system or helm.
 */
type Dependencies = {
  readonly logger: Pick<Logger, "error" | "warn">;
  readonly execHelm: (args: readonly string[]) => Promise<string>;
  readonly readIndex: (path: string) => Promise<Result<ChartsOfRepository>>;
  readonly stat: (path: string) => Promise<Result<{ readonly mtimeMs: number }>>;
  /** By the names of repositories. */
  readonly cache: Map<string, CachedIndex>;
};

/** Reads the charts of one repository. */
export class HelmChartManager {
  readonly #dependencies: Dependencies;
  readonly #repository: HelmRepository;

  constructor(dependencies: Dependencies, repository: HelmRepository) {
    this.#dependencies = dependencies;
    this.#repository = repository;
  }

  /**
   * The url alone decides which source is used.
   */
  get isOciRepository(): boolean {
    return isOciRepo(this.#repository.url);
  }

  /** None of a repository that can't be read. The log tells why. */
  async charts(): Promise<ChartsOfRepository> {
    if (this.isOciRepository) {
      return this.#getOciCharts();
    }

    try {
      return await this.#getCachedIndex();
    } catch (error) {
      // Reached when the file can't be examined, read or parsed.
      this.#dependencies.logger.error("[HELM-CHART-MANAGER]: failed to list charts", error);

      return new Map();
    }
  }

  /**
   * Undefined when the repository has no chart of that name, and also when its charts couldn't be
   * read.
   */
  async chartVersions(name: string): Promise<readonly ChartEntry[] | undefined> {
    const versions = (await this.charts()).get(name);

    // Parsed on each call, so callers get objects of their own and can't alter the cache through
    // them.
    return versions && JSON.parse(versions.json);
  }

  getReadme(name: string, version?: string): Promise<string> {
    return this.#show("readme", name, version);
  }

  getValues(name: string, version?: string): Promise<string> {
    return this.#show("values", name, version);
  }

  /** Helm finds the chart by these arguments. */
  getArguments(name: string, version?: string): readonly string[] {
    // For "nginx" in version "1.0.0" of the repository "stable", helm gets `stable/nginx --version
    // 1.0.0`. In a registry the reference already names the chart, so `name` is ignored there.
    // Without a version, helm chooses.
    return [
      ...(this.isOciRepository
        ? [toArgument(this.#repository.cacheFilePath), ...getAccessArguments(this.#repository)]
        : [toArgument(`${this.#repository.name}/${name}`)]),
      ...(version ? ["--version", toArgument(version)] : []),
    ];
  }

  /**
   * Not caught here: callers must handle a failure of helm.
   */
  #show(what: string, name: string, version: string | undefined) {
    return this.#dependencies.execHelm(["show", what, ...this.getArguments(name, version)]);
  }

  async #getCachedIndex() {
    const { cache, stat } = this.#dependencies;
    const { name, cacheFilePath } = this.#repository;
    const cached = cache.get(name);
    // Not examined without a cached index, as `#readIndex` does so itself.
    const file = cached && (await stat(cacheFilePath));

    // With a cached time of 1, a file of time 1 keeps the index and one of time 2 replaces it. If
    // `stat` fails, the cached index stays in use.
    if (cached && !(file?.isOk && file.value.mtimeMs > cached.mtimeMs)) {
      return cached.data;
    }

    const index = await this.#readIndex();
    // Reached only after a successful read. A failure leaves the older entry with its older time,
    // so the next call tries again.
    cache.set(name, index);

    return index.data;
  }

  /**
   * Throws if either step fails, which `charts` catches.
   */
  async #readIndex(): Promise<CachedIndex> {
    const { readIndex, stat } = this.#dependencies;
    const { cacheFilePath } = this.#repository;
    // What is written while the index is read makes it old.
    const { mtimeMs } = unwrapResult(await stat(cacheFilePath));

    return { data: unwrapResult(await readIndex(cacheFilePath)), mtimeMs };
  }

  async #getOciCharts(): Promise<ChartsOfRepository> {
    const { execHelm, logger } = this.#dependencies;
    const { name: repository, cacheFilePath } = this.#repository;

    try {
      // The name may be empty because `getArguments` doesn't use it for a registry. No version is
      // given either, so helm tells of the one that it picks.
      const output = await execHelm(["show", "chart", ...this.getArguments("")]);

      // Empty output is handled apart, to log what happened more exactly than as invalid metadata.
      if (!output.trim()) {
        logger.warn(`No chart information found for OCI repository: ${repository}`);

        return new Map();
      }

      const parsed = yaml.parse(output);

      if (!parsed.isOk) {
        logger.error(`Failed to parse chart YAML for OCI repository: ${repository}`, parsed.error);

        return new Map();
      }

      const chart = parsed.value as ChartEntry;

      // The cast above checks nothing. Without a name there is no key for the map, and without a
      // version nothing to install.
      if (!isObject(chart) || !isString(chart.name) || !isString(chart.version)) {
        logger.warn(`Invalid chart metadata for OCI repository: ${repository}`);

        return new Map();
      }

      // Optional texts of another type become empty. `created` is the time of this call in
      // milliseconds, not that of the chart.
      const version = {
        apiVersion: "v2",
        name: chart.name,
        version: chart.version,
        description: isString(chart.description) ? chart.description : "",
        appVersion: isString(chart.appVersion) ? chart.appVersion : "",
        created: String(Date.now()),
        urls: [cacheFilePath],
      };

      // The only version is also the latest. It is stored as text too, as `chartVersions` parses
      // that.
      return new Map([[chart.name, { latest: version, json: JSON.stringify([version]) }]]);
    } catch (error) {
      logger.error(`Failed to get OCI chart information for ${repository}:`, error);

      return new Map();
    }
  }
}

/** `di.inject(getChartManagerInjectable)(repository).charts()` */
export const getChartManagerInjectable = make("get-helm-chart-manager", (di) => {
  // These dependencies are made once and shared by all managers. The cache thus outlives the
  // managers, of which each call makes a new one.
  const runHelm = di.inject(runHelmInjectionToken);
  const dependencies = {
    logger: di.inject(loggerInjectionToken),
    execHelm: (args: readonly string[]) => runHelm({ args }),
    readIndex: di.inject(readIndexInjectable),
    stat: di.inject(statInjectable),
    cache: new Map(),
  };

  return (repository: HelmRepository) => new HelmChartManager(dependencies, repository);
});
