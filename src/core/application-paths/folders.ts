import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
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

const getSettledPath = (token: PathToken, name: keyof AppPathsState) =>
  getInjectable2({
    id: token.id,
    injectionToken: token,
    consumptions: [appPathsStateInjectionToken],
    instantiate: (di) => {
      const getState = di.inject(appPathsStateInjectionToken);

      return async () => (await getState())[name];
    },
  });

const getPathBelow = (token: PathToken, folder: PathToken, name: string) =>
  getInjectable2({
    id: token.id,
    injectionToken: token,
    consumptions: [folder, joinPathsInjectionToken],
    instantiate: (di) => {
      const getFolder = di.inject(folder);
      const joinPaths = di.inject(joinPathsInjectionToken)();

      return async () => joinPaths(await getFolder(), name);
    },
  });

const userData = directoryForUserDataInjectionToken;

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
  instantiate: (di) => {
    const getFolder = di.inject(directoryForKubeConfigsInjectionToken);
    const joinPaths = di.inject(joinPathsInjectionToken)();

    return async (fileName: string) => joinPaths(await getFolder(), fileName);
  },
});

export const directoryForBundledResourcesInjectable = getInjectable2({
  id: "directory-for-bundled-resources",
  injectionToken: directoryForBundledResourcesInjectionToken,
  consumptions: [joinPathsInjectionToken],
  instantiate: (di) => {
    const joinPaths = di.inject(joinPathsInjectionToken)();
    const isProduction = di.inject(isProductionInjectable)();
    const resourcesFolder = di.inject(ostrelResourcesDirInjectable)();
    const platform = di.inject(normalizedPlatformInjectable)();

    return () =>
      isProduction ? resourcesFolder : joinPaths(resourcesFolder, "binaries", "client", platform);
  },
});

export const directoryForBundledBinariesInjectable = getInjectable2({
  id: "directory-for-bundled-binaries",
  injectionToken: directoryForBundledBinariesInjectionToken,
  consumptions: [directoryForBundledResourcesInjectionToken, joinPathsInjectionToken],
  instantiate: (di) => {
    const joinPaths = di.inject(joinPathsInjectionToken)();
    const getResourcesFolder = di.inject(directoryForBundledResourcesInjectionToken);
    const architecture = di.inject(normalizedPlatformArchitectureInjectable)();

    return () => joinPaths(getResourcesFolder(), architecture);
  },
});

export const pathToBundledBinaryInjectable = getInjectable2({
  id: "path-to-bundled-binary",
  injectionToken: pathToBundledBinaryInjectionToken,
  consumptions: [directoryForBundledBinariesInjectionToken, joinPathsInjectionToken],
  instantiate: (di) => {
    const joinPaths = di.inject(joinPathsInjectionToken)();
    const getFolder = di.inject(directoryForBundledBinariesInjectionToken);

    return (fileName: string) => joinPaths(getFolder(), fileName);
  },
});
