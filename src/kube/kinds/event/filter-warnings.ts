import { uniqBy } from "es-toolkit";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import type { KubeEvent } from "./event.ts";

/** From this priority on, a pod is of interest even when it has recovered. */
const highPriority = 500_000;

/** The first warning of each object, without those of pods that are well by now, or gone. */
export const filterWarnings = (
  events: readonly KubeEvent[],
  pods: Pick<BaseKubeObjectStore<Pod>, "getById">,
): readonly KubeEvent[] =>
  uniqBy(
    events.filter((event) => event.isWarning()),
    ({ involvedObject }) => involvedObject.uid,
  ).filter(({ involvedObject: { kind, uid = "" } }) => {
    const pod = pods.getById(uid);

    return kind !== "Pod" || (pod && (pod.hasIssues() || (pod.spec.priority ?? 0) >= highPriority));
  });
