import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { KubeApi } from "#kube/api/kube-api.ts";
import type { KubeObject, ResourceDescriptor } from "#kube/api/kube-object.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { getDeleteOptions } from "#kube/api/preconditions.ts";

/** As the server knows its options: `{ container: "web", tailLines: 500 }` */
export type LogQuery = Readonly<Record<string, string | number | boolean | null | undefined>>;

/** What only pods can be asked for. */
export class PodVerbs<Pod extends KubeObject> extends KubeApi<Pod> {
  /** Ends a pod as far as disruption budgets let it. Throws when it must stay. */
  async evict({ name, namespace, uid }: ResourceDescriptor): Promise<unknown> {
    unwrapResult(await this.checkPreferredVersion());
    const path = `${this.formatUrlForNotListing({ name, namespace })}/eviction`;
    const { logInfo } = this.dependencies;

    // Older clusters know evictions in an older version.
    for (const apiVersion of ["policy/v1", "policy/v1beta1"]) {
      const data = {
        kind: "Eviction",
        apiVersion,
        metadata: { name, namespace },
        ...(uid && { deleteOptions: getDeleteOptions(uid) }),
      };
      const evicted = await this.request.postV2({ path, data });

      if (evicted.isOk) {
        logInfo(`Evicted ${namespace} ${name} with apiVersion ${apiVersion}`);

        return evicted.value;
      }

      const code = getErrorStatus(evicted.error);

      if (code !== 400) {
        logInfo(`Eviction failed with apiVersion ${apiVersion} due to ${code}`, evicted.error);

        throw evicted.error;
      }
    }

    throw new Error(`Eviction failed for ${namespace} ${name}`);
  }

  /** What keeps it from reading the log, if anything does, and the log. */
  async getLogs(
    desc: ResourceDescriptor,
    query: LogQuery = {},
  ): Promise<readonly [complaint: string | undefined, log: string]> {
    const log = await this.requestLog(desc, query);

    if (log.isOk) {
      return [undefined, log.value];
    }

    const complaint = String(log.error);
    this.dependencies.logError(`Failed to fetch logs for ${desc.name}. ${complaint}`);

    return [complaint, ""];
  }

  requestLog(desc: ResourceDescriptor, query: LogQuery, init?: RequestInit) {
    return this.getText({
      desc,
      pathSuffix: "/log",
      query: Object.entries(query).filter(([, value]) => isDefined(value)),
      init,
    });
  }
}
