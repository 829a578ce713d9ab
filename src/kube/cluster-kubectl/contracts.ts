import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { ExecFileRequest } from "#storage/child-processes/contracts.ts";

/** Runs the kubectl that fits a cluster, against it, and gives what it wrote. Rejects when it fails. */
export const execKubectlForClusterInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<(request: Omit<ExecFileRequest, "filePath">) => Promise<string>>
>({ id: "exec-kubectl-for-cluster", cardinality: "one" })();
