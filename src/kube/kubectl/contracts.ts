import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { ExecFileRequest } from "#storage/child-processes/contracts.ts";

export type KubectlRequest = Omit<ExecFileRequest, "filePath">;

/** The SHA-256 digest of the kubectl that comes with the application: `.for("linux").for("x64")` */
export const kubectlBinaryChecksumInjectionToken = getInjectionToken2<() => string>({
  id: "kubectl-binary-checksum",
  cardinality: "zero-or-one",
})();

/** "kubectl", or "kubectl.exe" */
export const kubectlBinaryNameInjectionToken =
  getServiceInjectionToken<string>("kubectl-binary-name");

export const pathToBundledKubectlBinaryInjectionToken = getServiceInjectionToken<string>(
  "path-to-bundled-kubectl-binary",
);

// Each cluster gets a kubectl of its own version, "v1.30.2". These are about one version.

/** Gives the path of the kubectl to run. */
export const getKubectlBinaryPathInjectionToken = getInjectionToken2<
  (version: string) => () => Promise<string>
>({ id: "get-kubectl-binary-path-injection-token", cardinality: "one" })();

/** Runs it, and gives what it wrote. */
export const execKubectlInjectionToken = getInjectionToken2<
  (version: string) => (request: KubectlRequest) => Promise<string>
>({ id: "exec-kubectl", cardinality: "one" })();

/** The folder that a downloaded kubectl is put in, by its major and minor version: "1.30". */
export const getDownloadTargetDirectoryForVersionInjectionToken = getServiceInjectionToken<
  Promise<(majorAndMinor: string) => string>
>("get-download-target-directory-for-version");

/** Gives the path of the kubectl that fits a cluster. */
export const getClusterKubectlBinaryPathInjectionToken = getServiceInjectionToken<
  (clusterId: string) => Promise<string>
>("get-cluster-kubectl-binary-path-injection-token");
