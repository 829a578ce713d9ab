/*
 * Turns the settled state and the facts of the build into one path for each token. The user's
 * folders start from the promise of the state, so whoever asks early waits until it is settled.
 * Bundled folders are joined from platform values and are plain strings, ready at once. Paths
 * refer to each other by token: kubectl asks for the binaries folder, which asks for the user's
 * data, which waits for the state.
 */
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, getInjectable2, provide } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import {
  isProductionInjectable,
  normalizedPlatformArchitectureInjectable,
  normalizedPlatformInjectable,
  ostrelResourcesDirInjectable,
} from "#core/platform/contracts.ts";
import {
  directoryForBinariesInjectionToken,
  directoryForBundledBinariesInjectionToken,
  directoryForBundledResourcesInjectionToken,
  directoryForDocumentsInjectionToken,
  directoryForDownloadsInjectionToken,
  directoryForExecutablesInjectionToken,
  directoryForKubeConfigsInjectionToken,
  directoryForKubectlBinariesInjectionToken,
  directoryForLogsInjectionToken,
  directoryForOstrelLocalStorageInjectionToken,
  directoryForStaticFilesInjectionToken,
  directoryForTemporaryFilesInjectionToken,
  directoryForUserDataInjectionToken,
  pathToBundledBinaryInjectionToken,
  pathToCurrentAppInjectionToken,
  pathToCustomKubeConfigInjectionToken,
} from "./contracts.ts";
import { type AppPathsState, appPathsStateInjectionToken } from "./state.ts";

type PathToken = InjectionToken2<() => Promise<string>>;

/**
 * The name selects the entry of the state and need not resemble the token: the folder for
 * executables reads "exe".
 */
const getSettledPath = (token: PathToken, name: keyof AppPathsState) =>
  getInjectable({
    id: token.id,
    injectionToken: token,
    instantiate: async (di) => (await di.inject(appPathsStateInjectionToken))[name],
  });

/**
 * The parent is itself a token, so calls can be stacked. With the user's data in "/data",
 * "binaries" gives "/data/binaries", and "kubectl" below that gives "/data/binaries/kubectl".
 */
const getPathBelow = (token: PathToken, folder: PathToken, name: string) =>
  getInjectable({
    id: token.id,
    injectionToken: token,
    instantiate: async (di) => {
      const joinPaths = di.inject(joinPathsInjectionToken);

      return joinPaths(await di.inject(folder), name);
    },
  });

const userData = directoryForUserDataInjectionToken;

/**
 * An entry finds its parent through the container when it is injected, so a folder that moves
 * takes along those below it.
 */
export const pathInjectables = getInjectableBunch([
  getSettledPath(userData, "userData"),
  getPathBelow(directoryForBinariesInjectionToken, userData, "binaries"),
  getPathBelow(
    directoryForKubectlBinariesInjectionToken,
    directoryForBinariesInjectionToken,
    "kubectl",
  ),
  getPathBelow(directoryForKubeConfigsInjectionToken, userData, "kubeconfigs"),
  getPathBelow(directoryForOstrelLocalStorageInjectionToken, userData, "ostrel-local-storage"),
  getSettledPath(directoryForDocumentsInjectionToken, "documents"),
  getSettledPath(directoryForDownloadsInjectionToken, "downloads"),
  getSettledPath(directoryForExecutablesInjectionToken, "exe"),
  getSettledPath(directoryForLogsInjectionToken, "logs"),
  getSettledPath(directoryForTemporaryFilesInjectionToken, "temp"),
  getSettledPath(pathToCurrentAppInjectionToken, "currentApp"),
  getPathBelow(directoryForStaticFilesInjectionToken, pathToCurrentAppInjectionToken, "static"),
]);

export const pathToCustomKubeConfigInjectable = getInjectable2({
  id: "path-to-custom-kube-config",
  injectionToken: pathToCustomKubeConfigInjectionToken,
  consumptions: [directoryForKubeConfigsInjectionToken, joinPathsInjectionToken],
  // Creating the function does not wait for settled paths. The folder is awaited in each call,
  // which is why the result is a promise.
  instantiate: (di) => {
    const getFolder = di.inject(directoryForKubeConfigsInjectionToken);
    const joinPaths = di.inject(joinPathsInjectionToken)();

    return async (fileName: string) => joinPaths(await getFolder(), fileName);
  },
});

export const directoryForBundledResourcesInjectable = provide(
  directoryForBundledResourcesInjectionToken,
  (di) => {
    const joinPaths = di.inject(joinPathsInjectionToken);
    const isProduction = di.inject(isProductionInjectable);
    const resourcesFolder = di.inject(ostrelResourcesDirInjectable);
    const platform = di.inject(normalizedPlatformInjectable);

    // With resources in "/some-resources" on Linux, a build for users gives that folder itself,
    // and any other gives "/some-resources/binaries/client/linux".
    return isProduction
      ? resourcesFolder
      : joinPaths(resourcesFolder, "binaries", "client", platform);
  },
);

export const directoryForBundledBinariesInjectable = provide(
  directoryForBundledBinariesInjectionToken,
  (di) => {
    const joinPaths = di.inject(joinPathsInjectionToken);
    const architecture = di.inject(normalizedPlatformArchitectureInjectable);

    // The architecture comes last in both layouts, so this step need not know which build it is
    // in.
    return joinPaths(di.inject(directoryForBundledResourcesInjectionToken), architecture);
  },
);

export const pathToBundledBinaryInjectable = getInjectable2({
  id: "path-to-bundled-binary",
  injectionToken: pathToBundledBinaryInjectionToken,
  consumptions: [directoryForBundledBinariesInjectionToken, joinPathsInjectionToken],
  instantiate: (di) => {
    const joinPaths = di.inject(joinPathsInjectionToken)();
    const getFolder = di.inject(directoryForBundledBinariesInjectionToken);

    // The folder is a plain string, so callers get the path without awaiting.
    return (fileName: string) => joinPaths(getFolder(), fileName);
  },
});
