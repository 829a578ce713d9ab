/*
 * Finds the pods of a logs tab and keeps them current. A tab for a single pod watches just that
 * pod by name. A tab for a workload watches all pods of the namespace and keeps those whose owner
 * is the workload or, for some kinds, an object between the two. Both give the pods and a failure
 * as computed values over the same watched lists.
 */
import { computed, type IComputedValue, observable } from "mobx";
import { make } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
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

/**
 * One matching owner is enough. Kind and name must both match within the same reference. Names are
 * compared without the namespace, which works because the watched objects come from one namespace.
 */
const isOwnedBy = (object: KubeObject, owners: readonly Owner[]): boolean =>
  object
    .getOwnerRefs()
    .some((ref) => owners.some(({ kind, name }) => ref.kind === kind && ref.name === name));

type PodsOfTab = {
  /** In the order of their names. Nothing until they are known. */
  readonly pods: IComputedValue<readonly Pod[] | undefined>;
  /** Why they can't be known. */
  readonly failure: IComputedValue<string | undefined>;
};

/** The pods whose logs a tab may show. */
export const getPodsOfTabInjectable = make(
  "get-pods-of-logs-tab",
  (di) =>
    ({ clusterId, namespace, podsFor }: LogsTab): PodsOfTab => {
      const getResources = di.inject(
        kubernetesNamespacedResourcesForClusterInjectionToken,
        clusterId,
      );
      const namespaces = observable.box([namespace], { deep: false });

      // Splits one watched list into its objects and its failure. Both are undefined while it
      // loads, and afterwards at most one of them is set.
      const watch = <Kind extends KubeObject>(
        KubeClass: KubeObjectConstructor<Kind>,
        fieldSelector?: string,
      ) => {
        const loadable = getResources({
          KubeClass,
          namespaces,
          ...(fieldSelector && { fieldSelector }),
        });

        const listed = computed(() => {
          const state = loadable.get();

          return state.kind === "loaded" ? state.value : undefined;
        });

        return {
          objects: computed(() => {
            const objects = listed.get();

            return objects?.isOk ? objects.value : undefined;
          }),
          failure: computed(() => {
            const objects = listed.get();

            return objects && !objects.isOk ? formatUnknownError(objects.error) : undefined;
          }),
        };
      };

      // The field selector leaves the narrowing to the cluster, so no owners need to be looked at.
      if (podsFor.kind === "single") {
        const { objects, failure } = watch(Pod, `metadata.name=${podsFor.ref.name}`);

        return { pods: objects, failure };
      }

      const { ref: workload } = podsFor;
      const KindBetween = kindsBetween.get(workload.kind);
      const between = KindBetween && watch(KindBetween);
      const pods = watch(Pod);

      // For a Deployment "web" that owns the ReplicaSet "web-5d", the owners are both, and a pod
      // owned by "web-5d" is found through the second. A StatefulSet has no kind between, so its
      // pods must name it directly.
      const ownPods = computed(() => {
        const owners = [
          workload,
          ...(between?.objects.get() ?? [])
            .filter((object) => isOwnedBy(object, [workload]))
            .map((object) => ({ kind: object.kind, name: object.getName() })),
        ];

        return pods.objects
          .get()
          ?.filter((pod) => isOwnedBy(pod, owners))
          .toSorted((one, other) => one.getName().localeCompare(other.getName()));
      });

      // A failure of the kind between comes first, since without those objects the pods can't be
      // traced to the workload.
      return {
        pods: ownPods,
        failure: computed(() => between?.failure.get() ?? pods.failure.get()),
      };
    },
);
