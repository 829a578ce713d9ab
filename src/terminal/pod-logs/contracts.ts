import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { DockTabProps } from "#workspace/dock/contracts.ts";

// Logs of pods, in the dock of a cluster

/** The type that such tabs have in the dock. */
export const podLogsDockTabType = "pod-logs";

/** Whose logs a tab shows: those of one pod, or of all pods of a workload. */
type PodsFor =
  | { readonly kind: "single"; readonly ref: { readonly name: string } }
  | { readonly kind: "owned"; readonly ref: { readonly kind: string; readonly name: string } };

/** The subject of a tab, for as long as it is open. */
export type LogsTab = {
  readonly clusterId: string;
  readonly namespace: string;
  readonly podsFor: PodsFor;
};

export type WorkloadOfLogs = { readonly clusterId: string; readonly workload: KubeObject };

/** Opens a tab with the logs of all pods of a workload. */
export const showWorkloadLogsTabInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<(options: WorkloadOfLogs) => Promise<DockTabProps>>
>({ id: "show-workload-logs-tab", cardinality: "one" })();

export type PodOfLogs = {
  readonly clusterId: string;
  readonly namespace: string;
  readonly podName: string;
  /** All of them, unless given. */
  readonly containerName?: string | undefined;
};

/** Opens a tab with the logs of a pod. */
export const showPodLogsTabInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<(options: PodOfLogs) => Promise<DockTabProps>>
>({ id: "show-pod-logs-tab", cardinality: "one" })();

/** A line as it is in the list of a tab. */
export type LogLine = {
  readonly timestamp: {
    /** As Kubernetes sends it, with the nanoseconds. */
    readonly text: string;
    readonly milliseconds: number;
  };
  readonly podName: string;
  readonly containerName: string;
  /** What the container has written, with its colours. */
  readonly content: string;
  /** Tells apart what a container has written at one instant. */
  readonly ordinal: number;
};

/** A control in the toolbar of logs. */
type LogsToolbarItem = {
  readonly id: string;
  readonly orderNumber: number;
  readonly isEnabled: IComputedValue<boolean>;
  readonly Component: ComponentType<DockTabProps>;
};

export const logsToolbarItemInjectionToken = getInjectionToken2<() => LogsToolbarItem>({
  id: "logs-toolbar-item",
  cardinality: "zero-or-many",
})();

/** The lines that a tab shows, whether they are filtered or not. */
export const visibleLogsInjectable = getInjectionToken2<
  (tab: DockTabProps) => Promise<IComputedValue<{ readonly logs: readonly LogLine[] }>>
>({ id: "visible-logs", cardinality: "one" })();

/** From which line to which one the user sees it. */
export const visibleRangeStateInjectable = getInjectionToken2<
  (tab: DockTabProps) => Promise<IComputedValue<{ readonly start: number; readonly end: number }>>
>({ id: "visible-range-state", cardinality: "one" })();

export const staticTabDataInjectable = getInjectionToken2<(tab: DockTabProps) => Promise<LogsTab>>({
  id: "static-logs-tab-data",
  cardinality: "one",
})();
