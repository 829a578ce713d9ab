/*
 * Does the reading behind the chart operations that both processes share. Calls that concern a
 * repository name it by text; the name is looked up among the known repositories, and the manager
 * of the one found answers for its charts, versions, readme, values or command arguments. Entries
 * get the name of their repository on the way out, as an index entry alone doesn't tell where it
 * came from. A chart on this computer has no repository, so helm itself is run to describe it.
 */
import { make, provide } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { runHelmInjectionToken } from "#helm/program/main/contracts.ts";
import type { HelmRepository } from "#helm/repositories/contracts.ts";
import { getHelmRepositoriesInjectionToken } from "#helm/repositories/main/contracts.ts";
import { refusalOfLocalChartLocation } from "../contracts.ts";
import {
  listChartsInjectable,
  listChartVersionsInjectable,
  readLocalHelmChartInjectable,
  requestHelmChartReadmeInjectable,
  requestHelmChartValuesInjectable,
} from "../operations.ts";
import { getChartManagerInjectable } from "./chart-manager.ts";
import { getChartArgumentsInjectionToken } from "./contracts.ts";
import type { ChartEntry } from "./parse-index.ts";

/**
 * The name is written after the spread, so it wins over a `repo` that the entry may carry. An
 * entry `{ name: "nginx" }` of the repository "stable" leaves as `{ name: "nginx", repo: "stable"
 * }`.
 */
const withRepository =
  ({ name }: HelmRepository) =>
  (entry: ChartEntry) => ({ ...entry, repo: name });

export const findRepositoryInjectable = make("find-helm-repository", (di) => {
  const getRepositories = di.inject(getHelmRepositoriesInjectionToken);

  return async (name: string) => {
    // The list is asked for on every call instead of being kept here. If two repositories share a
    // name, the first one is taken.
    const repository = (await getRepositories()).find((some) => some.name === name);

    if (!repository) {
      throw new Error(`There is no Helm repository "${name}".`);
    }

    return repository;
  };
});

export const getChartArgumentsInjectable = provide(getChartArgumentsInjectionToken, (di) => {
  const findRepository = di.inject(findRepositoryInjectable);
  const getChartManager = di.inject(getChartManagerInjectable);

  return async ({ repo, chart, version }) =>
    getChartManager(await findRepository(repo)).getArguments(chart, version);
});

export const listChartsImplementation = implement(listChartsInjectable, (di) => {
  const getRepositories = di.inject(getHelmRepositoriesInjectionToken);
  const getChartManager = di.inject(getChartManagerInjectable);

  return async () => {
    // The repositories are read at the same time, yet the result keeps their order, whichever
    // finishes first. One that fails makes the whole listing fail.
    const charts = await Promise.all(
      (await getRepositories()).map(async (repository) => {
        const ofRepository = await getChartManager(repository).charts();

        // Each value stands for one chart with its versions, of which only the latest is listed: a
        // chart with ten versions gives one entry.
        return Array.from(ofRepository.values(), ({ latest }) => latest).map(
          withRepository(repository),
        );
      }),
    );

    return charts.flat();
  };
});

export const listChartVersionsImplementation = implement(listChartVersionsInjectable, (di) => {
  const findRepository = di.inject(findRepositoryInjectable);
  const getChartManager = di.inject(getChartManagerInjectable);

  return async (repositoryName, name) => {
    const repository = await findRepository(repositoryName);
    const versions = await getChartManager(repository).chartVersions(name);

    // A chart that the manager doesn't know gives an empty list, while an unknown repository has
    // already thrown above.
    return (versions ?? []).map(withRepository(repository));
  };
});

export const chartReadmeImplementation = implement(requestHelmChartReadmeInjectable, (di) => {
  const findRepository = di.inject(findRepositoryInjectable);
  const getChartManager = di.inject(getChartManagerInjectable);

  return async (repository, name, version) =>
    getChartManager(await findRepository(repository)).getReadme(name, version);
});

export const chartValuesImplementation = implement(requestHelmChartValuesInjectable, (di) => {
  const findRepository = di.inject(findRepositoryInjectable);
  const getChartManager = di.inject(getChartManagerInjectable);

  return async (repository, name, version) =>
    getChartManager(await findRepository(repository)).getValues(name, version);
});

export const readLocalChartImplementation = implement(readLocalHelmChartInjectable, (di) => {
  const runHelm = di.inject(runHelmInjectionToken);

  return async (path) => {
    // This has to come before helm is run, since the path becomes one of its arguments. The text
    // of the refusal is what the caller gets as the error.
    const refusal = refusalOfLocalChartLocation(path);

    if (refusal) {
      throw new Error(refusal);
    }

    const chart = unwrapResult(yaml.parse(await runHelm({ args: ["show", "chart", path] })));
    const { name, version } = chart as Record<string, unknown>;

    // YAML reads an unquoted `version: 1.2` as a number, so both fields are turned into text: 1.2
    // becomes "1.2".
    return { name: String(name), version: String(version) };
  };
});
