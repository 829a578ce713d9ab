/*
 * Lists, refreshes and adds chart repositories by running helm. Those with an index are read from
 * helm's own YAML file, whose place helm tells, and charts of registries come from a persisted
 * map; the getter joins both. Adding branches on the address: an index is left to helm to store,
 * while a registry gets an optional login and a check of the chart before it goes into the map.
 */
import { join } from "node:path";
import { isPlainObject, once } from "es-toolkit";
import { observable, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { runHelmInjectionToken, toArgument } from "#helm/program/main/contracts.ts";
import { pathExistsInjectable, readYamlFileInjectable } from "#storage/file-system/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { type HelmRepository, isOciRepo } from "../contracts.ts";
import { addHelmRepositoryInjectable, refreshHelmRepositoriesInjectable } from "../operations.ts";
import { getAccessArguments, getHelmRepositoriesInjectionToken } from "./contracts.ts";

/** Helm itself keeps no list of charts in registries. It does keep the logins. */
export const ociRepositoriesInjectable = make("oci-helm-repositories", (di) =>
  di
    .inject(getPersistedInjectionToken)(
      ["helm", "oci-repositories"],
      observable.map<string, HelmRepository>([], { deep: false }),
      isObject,
    )
    .promise(),
);

export const getHelmRepositoriesInjectable = provide(getHelmRepositoriesInjectionToken, (di) => {
  const runHelm = di.inject(runHelmInjectionToken);
  const pathExists = di.inject(pathExistsInjectable);
  const readYamlFile = di.inject(readYamlFileInjectable);

  /** Users move helm's files by variables of their own. */
  const findPlaces = once(async () => {
    const settings = await runHelm({ args: ["env"] });
    // With the m flag, ^ and $ match at the ends of each line, so the group takes what follows the
    // name on its own line, quotes included. JSON.parse then takes the quotes off.
    const get = (name: string) =>
      JSON.parse(new RegExp(`^${name}=(.*)$`, "m").exec(settings)?.[1] ?? '""') as string;

    return { file: get("HELM_REPOSITORY_CONFIG"), cacheFolder: get("HELM_REPOSITORY_CACHE") };
  });

  const getIndexRepositories = async (): Promise<readonly HelmRepository[]> => {
    const { file, cacheFolder } = await findPlaces();

    // An absent file means that there are no repositories and is no failure.
    if (!(await pathExists(file))) {
      return [];
    }

    const { repositories } = unwrapResult(await readYamlFile(file)) as {
      repositories?: readonly Record<string, never>[];
    };

    // Entries that aren't plain objects are dropped, and fields that the file lacks get empty
    // defaults. The index of a repository named "stable" is looked for as "stable-index.yaml" in
    // the cache folder.
    return (repositories ?? []).filter(isPlainObject).map((repository) => ({
      name: repository.name ?? "",
      url: repository.url ?? "",
      cacheFilePath: join(cacheFolder, `${repository.name}-index.yaml`),
      username: repository.username ?? "",
      password: repository.password ?? "",
      insecureSkipTlsVerify: repository.insecure_skip_tls_verify ?? false,
      caFile: repository.caFile ?? "",
      keyFile: repository.keyFile ?? "",
      certFile: repository.certFile ?? "",
    }));
  };

  // Only the places are remembered between calls. The file is read each time, so the next answer
  // has what helm has added since.
  return async () => {
    const [ofIndexes, ofRegistries] = await Promise.all([
      getIndexRepositories(),
      di.inject(ociRepositoriesInjectable),
    ]);

    return [...ofIndexes, ...ofRegistries.values()];
  };
});

/** In milliseconds. */
const longestAge = 60 * 60_000;

export const refreshHelmRepositoriesImplementation = implement(
  refreshHelmRepositoriesInjectable,
  (di) => {
    const runHelm = di.inject(runHelmInjectionToken);
    const logWarning = di.inject(logWarningInjectionToken);
    // Makes the first call count as overdue. With 0 it would look like a refresh at the start of
    // the process's clock, and the first hour would pass without an update.
    let refreshedAt = Number.NEGATIVE_INFINITY;

    return async (isAskedFor = false) => {
      if (!isAskedFor && performance.now() - refreshedAt < longestAge) {
        return false;
      }

      // Set before helm runs, so that an unasked call during the update returns false instead of
      // starting a second one. A failed update counts too: the next unasked try comes an hour
      // later.
      refreshedAt = performance.now();

      try {
        await runHelm({ args: ["repo", "update"] });
      } catch (error) {
        // There may be none, and those that can't be reached stay as they are.
        logWarning("[HELM]: not all repositories could be updated", error);
      }

      // Also after a failure, since the answer tells that helm was run and not that each index is
      // new.
      return true;
    };
  },
);

export const addHelmRepositoryImplementation = implement(addHelmRepositoryInjectable, (di) => {
  const runHelm = di.inject(runHelmInjectionToken);

  const addRegistry = async (repository: HelmRepository) => {
    const { name, url, username, password } = repository;

    // The login has to come before the chart is read, which may need it. It is for the host with
    // its port, without the path of the chart. The password goes through the standard input, which
    // keeps it out of the process's arguments.
    if (username) {
      await runHelm({
        args: [
          "registry",
          "login",
          toArgument(new URL(url).host),
          "--username",
          toArgument(username),
          "--password-stdin",
        ],
        input: password,
      });
    }

    // Only then is it known that there is a chart.
    await runHelm({ args: ["show", "chart", toArgument(url), ...getAccessArguments(repository)] });
    // Reached only if helm could read the chart, so a wrong address or password leaves no entry.
    // The password is blanked before the entry is persisted. An entry of the same name is
    // replaced.
    const repositories = await di.inject(ociRepositoriesInjectable);
    runInAction(() => repositories.set(name, { ...repository, password: "", cacheFilePath: url }));
  };

  return async (repository) => {
    const { name, url, username, password } = repository;

    if (isOciRepo(url)) {
      return addRegistry(repository);
    }

    // Nothing is stored here, because helm writes the repository to the file that
    // getIndexRepositories reads. The option --password-stdin and the input hang on the same
    // condition, as helm waits for a password on its input once the option is given.
    await runHelm({
      args: [
        "repo",
        "add",
        toArgument(name),
        toArgument(url),
        ...(username ? ["--username", toArgument(username), "--password-stdin"] : []),
        ...getAccessArguments(repository),
      ],
      ...(username && { input: password }),
    });
  };
});
