import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { ExecFileRequest } from "#storage/child-processes/contracts.ts";

export type KubectlRequest = Omit<ExecFileRequest, "filePath">;

/** The SHA-256 digest of the kubectl that comes with the application: `.for("linux").for("x64")` */
export const kubectlBinaryChecksumInjectionToken = getInjectionToken2<() => string>({
  id: "kubectl-binary-checksum",
  cardinality: "zero-or-one",
})();

/** "kubectl", or "kubectl.exe" */
export const kubectlBinaryNameInjectionToken = getInjectionToken2<() => string>({
  id: "kubectl-binary-name",
  cardinality: "one",
})();

export const pathToBundledKubectlBinaryInjectionToken = getInjectionToken2<() => string>({
  id: "path-to-bundled-kubectl-binary",
  cardinality: "one",
})();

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
export const getDownloadTargetDirectoryForVersionInjectionToken = getInjectionToken2<
  () => Promise<(majorAndMinor: string) => string>
>({ id: "get-download-target-directory-for-version", cardinality: "one" })();

/** Gives the path of the kubectl that fits a cluster. */
export const getClusterKubectlBinaryPathInjectionToken = getInjectionToken2<
  () => (clusterId: string) => Promise<string>
>({ id: "get-cluster-kubectl-binary-path-injection-token", cardinality: "one" })();
