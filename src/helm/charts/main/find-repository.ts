import { implement } from "#core/shared-functions/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { getHelmRepositoriesInjectionToken } from "#helm/repositories/main/contracts.ts";
import { findRepositoryOfChartInjectable } from "../operations.ts";
import { getChartManagerInjectable } from "./chart-manager.ts";

/**
 * Helm does not remember where a chart came from, and others give their charts the same names. So only a repository
 * that has the very version counts. Two charts of one name and version may still be different ones.
 */
export const findRepositoryImplementation = implement(findRepositoryOfChartInjectable, (di) => {
  const getRepositories = di.inject(getHelmRepositoriesInjectionToken);
  const getChartManager = di.inject(getChartManagerInjectable);

  return async ({ name, version, appVersion }) => {
    const found = await Promise.all(
      (await getRepositories()).map(async (repository) => {
        const versions = await getChartManager(repository).chartVersions(name);
        const same = versions?.find(
          (some) => some.version === version && (some.appVersion ?? "") === appVersion,
        );

        return { repository: repository.name, same };
      }),
    );
    const exact = found.filter(({ same }) => same);
    const [first] = exact;

    if (!first) {
      return result.error(
        new Error(
          `No configured Helm repository has version ${version} of the chart "${name}". Upgrade the release to choose another one.`,
        ),
      );
    }

    if (new Set(exact.map(({ same }) => same?.digest)).size > 1) {
      const names = exact.map(({ repository }) => `"${repository}"`).join(", ");

      return result.error(
        new Error(
          `The repositories ${names} have different charts "${name}" of version ${version}. Upgrade the release to say which one is meant.`,
        ),
      );
    }

    return result.ok(first.repository);
  };
});
