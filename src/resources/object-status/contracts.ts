import type { ComponentType } from "react";
import { getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { KubeResource } from "#kube/kind-registry/contracts.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";

// What there is to warn about an object. Lists and details show it behind an icon.

export type KubeObjectStatusText = {
  readonly text: string;
  /** When it came up, as an ISO text. */
  readonly timestamp?: string | undefined;
};

/** Nothing for an object that is well. Read reactively. */
export type GetStatusText = (object: KubeObject) => KubeObjectStatusText | null | undefined;

/**
 * Adds a warning to the objects of a version and kind. Clusters serve different versions, and each takes one of its own:
 *
 *     injectionToken: kubeObjectStatusTextInjectionToken.for("apps/v1").for("Deployment"),
 */
export const kubeObjectStatusTextInjectionToken = getInjectionToken<
  MaybePromise<GetStatusText>,
  ClusterTab
>({ id: "kube-object-status-text" });

/** The kind under which actions stand for the warnings of every kind. */
export const universalKubeResourceKind = "universal-kube-resource-kind";

export type KubeObjectStatusWarningAction = {
  readonly Component: ComponentType<ClusterTab & { readonly kubeResource: KubeResource }>;
  readonly orderNumber?: number | undefined;
};

/** Stands below the warnings of objects of a kind. */
export const kubeObjectStatusWarningActionInjectionToken =
  getInjectionToken<KubeObjectStatusWarningAction>({ id: "kube-object-status-warning-action" });

export type ObjectKindInTab = ClusterTab & { readonly apiVersion: string; readonly kind: string };

export const kubeObjectKindLifecycle = getKeyedSingletonLifecycleForObject<ObjectKindInTab>()(
  "apiVersion",
  "kind",
  "clusterId",
  "tabId",
)();
