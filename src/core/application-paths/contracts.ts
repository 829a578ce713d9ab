import { getInjectionToken2 } from "#core/container/injection-token.ts";

// The application's folders, the same in every process. Nobody makes them before there is something to
// put in, as the functions that write files do.

const getPathInjectionToken = (id: string) =>
  getInjectionToken2<() => Promise<string>>({ id, cardinality: "one" })();

/** Holds all that the application keeps for the user. */
export const directoryForUserDataInjectionToken = getPathInjectionToken("directory-for-user-data");

/** For downloaded programs. */
export const directoryForBinariesInjectionToken = getPathInjectionToken("directory-for-binaries");
export const directoryForKubectlBinariesInjectionToken = getPathInjectionToken(
  "directory-for-kubectl-binaries",
);

/** For kubeconfigs that the user has pasted. */
export const directoryForKubeConfigsInjectionToken = getPathInjectionToken(
  "directory-for-kube-configs",
);
export const pathToCustomKubeConfigInjectionToken = getInjectionToken2<
  (fileName: string) => Promise<string>
>({ id: "path-to-custom-kube-config", cardinality: "one" })();

export const directoryForOstrelLocalStorageInjectionToken = getPathInjectionToken(
  "directory-for-ostrel-local-storage",
);
export const directoryForLogsInjectionToken = getPathInjectionToken("directory-for-logs");
export const directoryForTemporaryFilesInjectionToken = getPathInjectionToken(
  "directory-for-temporary-files",
);

export const directoryForDocumentsInjectionToken = getPathInjectionToken("directory-for-documents");
export const directoryForDownloadsInjectionToken = getPathInjectionToken("directory-for-downloads");

export const pathToCurrentAppInjectionToken = getPathInjectionToken("path-to-current-app");
export const directoryForStaticFilesInjectionToken = getPathInjectionToken(
  "directory-for-static-files",
);
export const directoryForExecutablesInjectionToken = getPathInjectionToken(
  "directory-for-executables",
);

// What comes with the application depends on its build alone, so it is known at once.

const getBundledPathInjectionToken = (id: string) =>
  getInjectionToken2<() => string>({ id, cardinality: "one" })();

export const directoryForBundledResourcesInjectionToken = getBundledPathInjectionToken(
  "directory-for-bundled-resources",
);
export const directoryForBundledBinariesInjectionToken = getBundledPathInjectionToken(
  "directory-for-bundled-binaries",
);

/** `di.inject(pathToBundledBinaryInjectionToken, "helm")` */
export const pathToBundledBinaryInjectionToken = getInjectionToken2<(fileName: string) => string>({
  id: "path-to-bundled-binary",
  cardinality: "one",
})();
