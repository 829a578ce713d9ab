/*
 * Describes the metrics stack as data: the values its templates take, the defaults for some of
 * them, and the templates in the order of installing. The namespace leads the list, because
 * Kubernetes refuses objects whose namespace does not exist yet.
 */
import type { TemplateFile } from "#kube/manifests/contracts.ts";
import {
  kubeStateMetricsClusterRole,
  kubeStateMetricsClusterRoleBinding,
  kubeStateMetricsServiceAccount,
  prometheusClusterRole,
  prometheusClusterRoleBinding,
  prometheusServiceAccount,
} from "./manifests/access.ts";
import {
  kubeStateMetricsDeployment,
  kubeStateMetricsService,
} from "./manifests/kube-state-metrics.ts";
import { namespace } from "./manifests/namespace.ts";
import { nodeExporterDaemonSet, nodeExporterService } from "./manifests/node-exporter.ts";
import {
  prometheusRules,
  prometheusService,
  prometheusStatefulSet,
} from "./manifests/prometheus.ts";
import { prometheusConfig } from "./manifests/prometheus-config.ts";

/** The values that the templates are filled with. */
export type StackValues = {
  /**
   * Each of the three parts has its own switch, and the type allows any combination of them.
   */
  readonly prometheus: { readonly enabled: boolean };
  readonly kubeStateMetrics: { readonly enabled: boolean };
  readonly nodeExporter: { readonly enabled: boolean };
  readonly persistence: {
    readonly enabled: boolean;
    /**
     * Null stands for no class named.
     */
    readonly storageClass: string | null;
    readonly size: string;
  };
  /**
   * Prometheus drops old data as soon as either limit, age or size, is reached.
   */
  readonly retention: { readonly time: string; readonly size: string };
  /** Their addresses: "alerts.example:9093" */
  readonly alertManagers: readonly string[] | null;
  readonly replicas: number;
  readonly version?: string;
};

/**
 * This is not a complete StackValues: the switches of the three parts are left to the caller. The
 * default size of 5GiB for retention stays well below the 20Gi of the volume.
 */
export const defaultStackValues = {
  persistence: { enabled: false, storageClass: null, size: "20Gi" },
  retention: { time: "2d", size: "5GiB" },
  alertManagers: null,
  replicas: 1,
};

/** In the order in which the cluster gets them. */
export const stackManifests: readonly TemplateFile[] = [
  namespace,
  prometheusConfig,
  prometheusServiceAccount,
  prometheusService,
  prometheusStatefulSet,
  prometheusRules,
  prometheusClusterRole,
  prometheusClusterRoleBinding,
  nodeExporterDaemonSet,
  nodeExporterService,
  kubeStateMetricsClusterRole,
  kubeStateMetricsServiceAccount,
  kubeStateMetricsClusterRoleBinding,
  kubeStateMetricsDeployment,
  kubeStateMetricsService,
];
