/*
 * Turns a flat list of workloads into applications by their recommended labels. Workloads are
 * filtered by label, grouped by namespace and name, and each group becomes one synthetic object.
 * Labels are read from the first member, so the order of the input decides whose values are shown.
 * Workloads that have neither a name nor a part-of label are left out.
 */
import { computed } from "mobx";
import { createKubeApiURL } from "#kube/api/paths.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { Workload } from "#kube/kinds/workload/workload.ts";
import { Application } from "./application.ts";

/**
 * Gives the first label that has a value, in the order asked for. An empty label counts as
 * missing.
 */
const read = (workload: Workload, ...labels: readonly string[]) =>
  labels.map((label) => workload.metadata.labels?.[label]).find(Boolean);

const readApplicationLabels = (workload: Workload) => ({
  application: read(workload, "app.kubernetes.io/name", "app", "app.kubernetes.io/part-of"),
  instance: read(workload, "app.kubernetes.io/instance"),
  managedBy: read(workload, "app.kubernetes.io/managed-by"),
  version: read(workload, "app.kubernetes.io/version", "version"),
  partOf: read(workload, "app.kubernetes.io/part-of"),
});

/**
 * The instance goes first: two workloads named "shop" with the instances "shop-eu" and "shop-us"
 * make two applications.
 */
const getApplicationName = (workload: Workload) =>
  read(
    workload,
    "app.kubernetes.io/instance",
    "app.kubernetes.io/name",
    "app.kubernetes.io/part-of",
  ) ?? "";

/** Makes the applications that workloads form. Those without a name or a whole stand for themselves. */
export const groupWorkloads = (
  workloads: readonly Workload[],
  getPods: (workload: Workload) => readonly Pod[],
): readonly Application[] => {
  // An instance label alone is not enough to get in, although it would be preferred as the name.
  const labelled = workloads.filter((workload) =>
    read(workload, "app.kubernetes.io/name", "app.kubernetes.io/part-of"),
  );
  // The key is the path of the application, so equal names in two namespaces stay apart. It also
  // serves as uid and selfLink, which thus stay the same when the workloads change.
  const groups = Map.groupBy(labelled, (workload) =>
    createKubeApiURL({
      apiVersion: Application.apiVersion,
      resource: "applicationinstance",
      namespace: workload.getNs(),
      name: getApplicationName(workload),
    }),
  );

  return Array.from(groups, ([selfLink, members]) => {
    // A group exists only because a workload was put in it, so there is always a first one.
    const [first] = members as [Workload];
    // An application is as old as its oldest workload: creation times of 2000 and 1000 give 1000.
    const creation = Math.min(...members.map((member) => member.getCreationTimestamp()));

    return new Application({
      apiVersion: Application.apiVersion,
      kind: Application.kind,
      metadata: {
        ...readApplicationLabels(first),
        name: getApplicationName(first),
        namespace: first.getNs(),
        uid: selfLink,
        selfLink,
        // An application is another one as soon as one of its workloads is.
        resourceVersion: members
          .map((member) => `${member.getId()}@${member.getResourceVersion()}`)
          .join(),
        creationTimestamp: new Date(creation).toISOString(),
        labels: {},
        annotations: {},
      },
      spec: { workloads: members, pods: computed(() => members.flatMap(getPods)) },
    });
  });
};
