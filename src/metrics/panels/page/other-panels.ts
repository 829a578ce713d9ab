/*
 * Declares the panels of nodes, namespaces, volume claims and ingresses. Each one pairs its sets
 * with a function that turns the object into a query for the source of metrics. Nodes and
 * namespaces use the token for details without a namespace, while the other two keep the default
 * one.
 */
import {
  requestClusterMetricsByNodeNamesInjectionToken,
  requestMetricsInjectionToken,
} from "#metrics/sources/contracts.ts";
import { nonNamespacedDetailsMetricsInjectionToken } from "#resources/details/items/contracts.ts";
import { claimSets, clusterSets, getMetricsOf, ingressSets, workloadSets } from "./chart-sets.ts";
import { getMetricsPanelBunch } from "./metrics-panel.tsx";

export const nodeMetricsPanel = getMetricsPanelBunch({
  kind: "Node",
  injectionToken: nonNamespacedDetailsMetricsInjectionToken.for("Node"),
  sets: clusterSets,
  // This request takes a list of node names, here with a single one, and is given no list of
  // metrics besides what `params` holds.
  getRequest: (di, clusterId) => {
    const request = di.inject(requestClusterMetricsByNodeNamesInjectionToken)(clusterId);

    return ({ name }, params) => request([name], params);
  },
});

export const namespaceMetricsPanel = getMetricsPanelBunch({
  kind: "Namespace",
  injectionToken: nonNamespacedDetailsMetricsInjectionToken.for("Namespace"),
  sets: workloadSets,
  getRequest: (di, clusterId) => {
    const request = di.inject(requestMetricsInjectionToken, clusterId);

    // The object is itself the namespace, so its name goes into `namespace`, and the patterns
    // match whatever pod is in there.
    return ({ name }, params) =>
      request(
        {
          kind: "pods",
          options: {
            pods: ".*",
            podName: ".*",
            regexMode: true,
            namespace: name,
            selector: "namespace",
          },
        },
        getMetricsOf(workloadSets),
        params,
      );
  },
});

export const claimMetricsPanel = getMetricsPanelBunch({
  kind: "PersistentVolumeClaim",
  sets: claimSets,
  getRequest: (di, clusterId) => {
    const request = di.inject(requestMetricsInjectionToken, clusterId);

    // Lists the metrics of all tabs, while `params` carries those of the open tab as `queryNames`.
    return ({ name, namespace }, params) =>
      request({ kind: "pvc", options: { pvc: name, namespace } }, getMetricsOf(claimSets), params);
  },
});

export const ingressMetricsPanel = getMetricsPanelBunch({
  kind: "Ingress",
  sets: ingressSets,
  getRequest: (di, clusterId) => {
    const request = di.inject(requestMetricsInjectionToken, clusterId);

    // The name alone is not enough, as ingresses in two namespaces can share it.
    return ({ name, namespace }, params) =>
      request(
        { kind: "ingress", options: { ingress: name, namespace } },
        getMetricsOf(ingressSets),
        params,
      );
  },
});
