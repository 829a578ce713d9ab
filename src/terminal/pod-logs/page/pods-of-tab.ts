import { computed, type IComputedValue, observable } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import type { KubeObject, KubeObjectConstructor } from "#kube/api/kube-object.ts";
import { Job } from "#kube/kinds/job/job.ts";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { ReplicaSet } from "#kube/kinds/replica-set/replica-set.ts";
import { kubernetesNamespacedResourcesForClusterInjectionToken } from "#kube/resource-sources/contracts.ts";
import type { LogsTab } from "../contracts.ts";

/** What stands between a workload and its pods. */
const kindsBetween = new Map<string, KubeObjectConstructor<KubeObject>>([
  ["Deployment", ReplicaSet],
  ["CronJob", Job],
]);

type Owner = { readonly kind: string; readonly name: string };

const isOwnedBy = (object: KubeObject, owners: readonly Owner[]): boolean =>
  object
    .getOwnerRefs()
    .some((ref) => owners.some(({ kind, name }) => ref.kind === kind && ref.name === name));

/** The pods whose logs a tab may show, in the order of their names: nothing until they are known. */
export const getPodsOfTabInjectable = getInjectable({
  id: "get-pods-of-logs-tab",
  instantiate:
    (di) =>
    ({ clusterId, namespace, podsFor }: LogsTab): IComputedValue<readonly Pod[] | undefined> => {
      const getResources = di.inject(
        kubernetesNamespacedResourcesForClusterInjectionToken,
        clusterId,
      );
      const namespaces = observable.box([namespace], { deep: false });

      const watch = <Kind extends KubeObject>(
        KubeClass: KubeObjectConstructor<Kind>,
        fieldSelector?: string,
      ) => {
        const loadable = getResources({
          KubeClass,
          namespaces,
          ...(fieldSelector && { fieldSelector }),
        });

        return computed(() => {
          const state = loadable.get();

          return state.kind === "loaded" && state.value.isOk ? state.value.value : undefined;
        });
      };

      if (podsFor.kind === "single") {
        return watch(Pod, `metadata.name=${podsFor.ref.name}`);
      }

      const { ref: workload } = podsFor;
      const KindBetween = kindsBetween.get(workload.kind);
      const between = KindBetween && watch(KindBetween);
      const pods = watch(Pod);

      return computed(() => {
        const owners = [
          workload,
          ...(between?.get() ?? [])
            .filter((object) => isOwnedBy(object, [workload]))
            .map((object) => ({ kind: object.kind, name: object.getName() })),
        ];

        return pods
          .get()
          ?.filter((pod) => isOwnedBy(pod, owners))
          .toSorted((one, other) => one.getName().localeCompare(other.getName()));
      });
    },
});
