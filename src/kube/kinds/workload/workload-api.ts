/*
 * Adds scaling and restarting to the plain API for the kinds that are workloads. Replica counts go
 * through the scale resource, while a restart patches the pod template.
 */
import { KubeApi } from "#kube/api/kube-api.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";
import type { Workload } from "./workload.ts";

/** Scales workloads, and has them make their pods anew. */
export class WorkloadApi<SomeWorkload extends Workload> extends KubeApi<SomeWorkload> {
  async getReplicas(workload: ResourceDescriptor): Promise<number> {
    const { status } = await this.getResourceScale(workload);

    // Only a missing count becomes 1; a workload scaled to 0 still gives 0.
    return status?.replicas ?? 1;
  }

  scale(workload: ResourceDescriptor, replicas: number) {
    return this.scaleResource(workload, { spec: { replicas } });
  }

  /** As `kubectl rollout restart` does it. */
  restart(workload: ResourceDescriptor) {
    const annotations = { "kubectl.kubernetes.io/restartedAt": new Date().toISOString() };

    // The new time changes the template, which sets off a rollout. A strategic patch merges maps,
    // so other annotations stay.
    return this.patch(workload, { spec: { template: { metadata: { annotations } } } }, "strategic");
  }
}
