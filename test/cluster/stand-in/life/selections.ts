/*
 * Works out what services and disruption budgets say about the pods they select. Nothing is
 * remembered between calls: each one lists the pods of the namespace again and writes the whole
 * result, so both have to run whenever a pod there changes. A service leads to two objects of its
 * own, endpoints and an endpoint slice, while a budget only gets a new status.
 */
import type { StoredObject } from "../store.ts";
import { getHash, type Life, type Status, withConditions } from "./life.ts";
import { isActive, isReady } from "./pods.ts";
import type { Reconcile } from "./workloads.ts";

/**
 * Labels that the selector does not name are ignored, and a selector without entries matches every
 * pod.
 */
const selects = (labels: Readonly<Record<string, string>>, { metadata }: StoredObject) =>
  Object.entries(labels).every(([key, value]) => metadata.labels?.[key] === value);

/** How many of some pods have to stay: "50%" or a number. */
const getShare = (value: number | string, count: number) =>
  typeof value === "number" ? value : Math.ceil((Number.parseInt(value, 10) / 100) * count);

/** The reconcilers of what follows from the pods that an object selects: endpoints of services, disruption budgets. */
export const createSelections = (life: Life): Readonly<Record<string, Reconcile>> => {
  const { store, change, createFor } = life;

  const write = (
    service: StoredObject,
    collection: string,
    metadata: { readonly name: string; readonly labels?: Readonly<Record<string, string>> },
    content: Record<string, unknown>,
  ) => {
    const current = store.get(collection, service.metadata.namespace, metadata.name);

    if (current) {
      // Keeps only the metadata and replaces the rest, so subsets of pods that are gone do not
      // linger.
      change(collection, current, (one) => ({ metadata: one.metadata, ...content }));
    } else {
      // Creating it for the service records the service as its owner and puts it in the same
      // namespace.
      createFor({ collection: "/services", object: service }, collection, { metadata, ...content });
    }
  };

  const keepEndpoints = (service: StoredObject) => {
    const { name, namespace } = service.metadata;
    const { selector, ports = [] } = service.spec;

    // Without a selector there is nothing to derive, and endpoints that someone wrote by hand stay
    // as they are.
    if (!selector) {
      return;
    }

    // Pods that have no address yet, because they are not placed, are left out of both objects.
    const pods = store
      .list("/pods", namespace)
      .filter((pod) => selects(selector, pod) && isActive(pod) && pod.status.podIP);
    // A number is taken as it is. A name such as "http" is looked up among the container ports of
    // the selected pods, where the first match counts for all of them. Without a match the port
    // stays undefined.
    const findPort = ({ targetPort }: Status) =>
      typeof targetPort === "number"
        ? targetPort
        : pods
            .flatMap(({ spec }) => spec.containers.flatMap((one: Status) => one.ports ?? []))
            .find((port) => port.name === targetPort)?.containerPort;
    const served = ports.map((port: Status) => ({
      ...(port.name && { name: port.name }),
      port: findPort(port),
      protocol: port.protocol,
    }));
    const getTarget = ({ metadata }: StoredObject) => ({
      kind: "Pod",
      namespace,
      name: metadata.name,
      uid: metadata.uid,
    });
    // `isReady` may give undefined, which equals neither true nor false. Without `Boolean` such a
    // pod would be missing from both lists.
    const getAddresses = (ofReady: boolean) =>
      pods
        .filter((pod) => Boolean(isReady(pod)) === ofReady)
        .map((pod) => ({
          ip: pod.status.podIP,
          nodeName: pod.spec.nodeName,
          targetRef: getTarget(pod),
        }));
    const [ready, notReady] = [getAddresses(true), getAddresses(false)];

    // Without pods the content is empty, which removes earlier subsets. A list without addresses
    // is left out rather than written empty.
    write(
      service,
      "/endpoints",
      { name },
      pods.length === 0
        ? {}
        : {
            subsets: [
              {
                ...(ready.length > 0 && { addresses: ready }),
                ...(notReady.length > 0 && { notReadyAddresses: notReady }),
                ports: served,
              },
            ],
          },
    );
    // The ending comes from the name of the service alone, so the next call finds the same slice
    // again instead of creating another.
    write(
      service,
      "discovery.k8s.io/endpointslices",
      {
        name: `${name}-${getHash(name).slice(0, 5)}`,
        labels: {
          "endpointslice.kubernetes.io/managed-by": "endpointslice-controller.k8s.io",
          "kubernetes.io/service-name": name,
        },
      },
      {
        addressType: "IPv4",
        endpoints: pods.map((pod) => ({
          addresses: [pod.status.podIP],
          conditions: {
            ready: Boolean(isReady(pod)),
            serving: Boolean(isReady(pod)),
            terminating: false,
          },
          nodeName: pod.spec.nodeName,
          targetRef: getTarget(pod),
        })),
        ports: served,
      },
    );
  };

  const keepBudget = (budget: StoredObject) => {
    // A budget that sets neither limit lets one pod be unavailable. If both are set,
    // `minAvailable` decides.
    const { minAvailable, maxUnavailable = 1, selector } = budget.spec;
    // A budget without a selector, or without `matchLabels` in it, covers all active pods of its
    // namespace.
    const pods = store
      .list("/pods", budget.metadata.namespace)
      .filter((pod) => selects(selector?.matchLabels ?? {}, pod) && isActive(pod));
    const currentHealthy = pods.filter(isReady).length;
    // Percentages are rounded up. Of 5 pods, a `maxUnavailable` of "30%" is 1.5 and so 2, which
    // leaves 3 desired; with 4 healthy pods one disruption is allowed. A `minAvailable` of "50%"
    // is 2.5 and so 3.
    const desiredHealthy =
      minAvailable === undefined
        ? Math.max(0, pods.length - getShare(maxUnavailable, pods.length))
        : getShare(minAvailable, pods.length);
    // Stays at 0 when fewer pods are healthy than desired.
    const disruptionsAllowed = Math.max(0, currentHealthy - desiredHealthy);

    change("policy/poddisruptionbudgets", budget, (current) => ({
      ...current,
      status: {
        observedGeneration: current.metadata.generation,
        currentHealthy,
        desiredHealthy,
        disruptionsAllowed,
        expectedPods: pods.length,
        conditions: withConditions(current.status?.conditions, {
          type: "DisruptionAllowed",
          status: disruptionsAllowed > 0 ? "True" : "False",
          reason: disruptionsAllowed > 0 ? "SufficientPods" : "InsufficientPods",
        }),
      },
    }));
  };

  return { "/services": keepEndpoints, "policy/poddisruptionbudgets": keepBudget };
};
