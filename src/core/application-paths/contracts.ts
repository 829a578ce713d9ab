import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";

// The application's folders, the same in every process. Nobody makes them before there is something to
// put in, as the functions that write files do.

/** Holds all that the application keeps for the user. */
export const directoryForUserDataInjectionToken =
  getServiceInjectionToken<Promise<string>>("directory-for-user-data");

/** The folder for downloaded programs. */
export const directoryForBinariesInjectionToken =
  getServiceInjectionToken<Promise<string>>("directory-for-binaries");
export const directoryForKubectlBinariesInjectionToken = getServiceInjectionToken<Promise<string>>(
  "directory-for-kubectl-binaries",
);

/** The folder for kubeconfigs that the user has pasted. */
export const directoryForKubeConfigsInjectionToken = getServiceInjectionToken<Promise<string>>(
  "directory-for-kube-configs",
);
export const pathToCustomKubeConfigInjectionToken = getInjectionToken2<
  (fileName: string) => Promise<string>
>({ id: "path-to-custom-kube-config", cardinality: "one" })();

export const directoryForOstrelLocalStorageInjectionToken = getServiceInjectionToken<
  Promise<string>
>("directory-for-ostrel-local-storage");
export const directoryForLogsInjectionToken =
  getServiceInjectionToken<Promise<string>>("directory-for-logs");
export const directoryForTemporaryFilesInjectionToken = getServiceInjectionToken<Promise<string>>(
  "directory-for-temporary-files",
);

export const directoryForDocumentsInjectionToken =
  getServiceInjectionToken<Promise<string>>("directory-for-documents");
export const directoryForDownloadsInjectionToken =
  getServiceInjectionToken<Promise<string>>("directory-for-downloads");

export const pathToCurrentAppInjectionToken =
  getServiceInjectionToken<Promise<string>>("path-to-current-app");
export const directoryForStaticFilesInjectionToken = getServiceInjectionToken<Promise<string>>(
  "directory-for-static-files",
);
export const directoryForExecutablesInjectionToken = getServiceInjectionToken<Promise<string>>(
  "directory-for-executables",
);

// What comes with the application depends on its build alone, so it is known at once.

export const directoryForBundledResourcesInjectionToken = getServiceInjectionToken<string>(
  "directory-for-bundled-resources",
);
export const directoryForBundledBinariesInjectionToken = getServiceInjectionToken<string>(
  "directory-for-bundled-binaries",
);

/** `di.inject(pathToBundledBinaryInjectionToken, "helm")` */
export const pathToBundledBinaryInjectionToken = getInjectionToken2<(fileName: string) => string>({
  id: "path-to-bundled-binary",
  cardinality: "one",
})();
