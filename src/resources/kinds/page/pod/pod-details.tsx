/*
 * Describes the details of a pod: the rows at the top, the sections for its containers and the one
 * for its volumes. Status and reasons come first, as they tell why a pod isn't running. Names of
 * other resources, such as the node or the service account, become links through toLink. The three
 * container sections share one builder and differ in title, order and the containers they ask the
 * pod for.
 */
import type { Container } from "kubernetes-types/core/v1.d.ts";
import { type Pod, podKindBunch } from "#kube/kinds/pod/pod.ts";
import { getPodStatusText } from "#kube/kinds/pod/pod-status-text.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toBadges, toConditions, toLink } from "#resources/details/page/values.tsx";
import { PodContainer } from "#resources/details/workloads/page/pod-container.tsx";
import { VolumesOfPod } from "#resources/details/workloads/page/volumes.tsx";
import { toTolerations } from "#resources/details/workloads/page/workload-sections.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { InParts } from "#ui/components/layout/in-parts.tsx";

/**
 * The getter is used twice, to decide on visibility and to fill the section, so both agree on what
 * there is to show.
 */
const getContainersSection = (
  title: string,
  orderNumber: number,
  getContainers: (pod: Pod) => readonly Container[],
) => ({
  title,
  orderNumber,
  // Most pods have no init or debug containers, and an empty section would be just a title.
  isVisible: (pod: Pod) => getContainers(pod).length > 0,
  // What is left of the props besides the object is passed on to each container as it is.
  Component: ({ object, ...tab }: DetailsProps<Pod>) => (
    <InParts items={getContainers(object)}>
      {(container) => (
        <PodContainer key={container.name} pod={object} container={container} {...tab} />
      )}
    </InParts>
  ),
});

/** Why a pod doesn't run: what is said of itself, and of each container that waits. */
const getReasons = ({ status }: Pod) =>
  [
    [status?.reason, status?.message].filter(Boolean).join(": "),
    ...[...(status?.initContainerStatuses ?? []), ...(status?.containerStatuses ?? [])].map(
      ({ name, state, lastState }) => {
        // Here only a waiting container has something to say. With the message "back-off" and a
        // previous exit code of 1, a container named app gives "app: back-off (last exit code 1)".
        const message = state?.waiting?.message;
        // This is how the previous run ended, as a waiting container has no exit code of its own.
        const exitCode = lastState?.terminated?.exitCode;
        // Compared with undefined because 0 is a valid exit code, and is shown as well.
        const end = exitCode === undefined ? "" : ` (last exit code ${exitCode})`;

        // Without a message this is undefined or empty, and the filter below drops it, even if
        // there is an exit code.
        return message && `${name}: ${message}${end}`;
      },
    ),
  ].filter((reason) => reason !== undefined && reason !== "");

/**
 * Links to the node, the priority class and the runtime class carry no namespace, as these are
 * cluster-wide. The one to the service account needs the namespace of the pod.
 */
export const podDetailsInjectable = getKindDetails(podKindBunch, {
  firstRows: [
    ["Status", ({ object }) => <StatusText status={getPodStatusText(object)} />],
    ["Reason", ({ object }) => getReasons(object)],
  ],
  rows: [
    ["Node", ({ object, ...tab }) => toLink("v1", "Node", object.getNodeName(), tab)],
    ["Pod IPs", ({ object }) => object.getIPs()],
    [
      "Service Account",
      ({ object, ...tab }) =>
        toLink("v1", "ServiceAccount", object.getServiceAccountName(), tab, object.getNs()),
    ],
    [
      "Priority Class",
      ({ object, ...tab }) =>
        toLink("scheduling.k8s.io/v1", "PriorityClass", object.getPriorityClassName(), tab),
    ],
    [
      "Runtime Class",
      ({ object, ...tab }) =>
        toLink("node.k8s.io/v1", "RuntimeClass", object.getRuntimeClassName(), tab),
    ],
    ["QoS Class", ({ object }) => object.getQosClass()],
    ["Conditions", ({ object }) => toConditions(object.getConditions())],
    [
      "Readiness Gates",
      ({ object }) =>
        object.spec.readinessGates?.map(({ conditionType }) => {
          // A gate names a condition that some controller has to set. Until it does, the pod has
          // no such condition, and the row says so instead of leaving the gate out.
          const condition = object.getConditions().find(({ type }) => type === conditionType);

          return `${conditionType}: ${condition?.status ?? "not reported yet"}`;
        }),
    ],
    ["Node Selector", ({ object }) => toBadges(object.getNodeSelectors())],
    ["Tolerations", ({ object }) => toTolerations(object.getTolerations())],
  ],
  sections: [
    getContainersSection("Init Containers", 10, (pod) => pod.getInitContainers()),
    getContainersSection("Containers", 20, (pod) => pod.getContainers()),
    getContainersSection("Debug Containers", 25, (pod) => pod.getEphemeralContainers()),
    {
      title: "Volumes",
      orderNumber: 30,
      isVisible: (pod) => pod.getVolumes().length > 0,
      Component: VolumesOfPod,
    },
  ],
});
