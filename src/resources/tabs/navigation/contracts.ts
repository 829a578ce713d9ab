import type { ReactNode } from "react";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";
import type { KubeResourceKind, KubernetesApiVersion } from "#kube/kind-registry/contracts.ts";
import { clusterIsConnected } from "#resources/tabs/contracts.ts";
import { getDropDownMenuKind } from "#ui/components/drop-down-menu/contracts.ts";
import {
  getNavigationTargetInjectableBunch,
  getNavigationTargetKind,
  type NavigationTargetKind,
  navigateToInjectionToken,
} from "#workspace/navigation/contracts.ts";

// Takes users to the lists of kinds, and to the editors of objects

export type KubeResourceListOfKindNavigationParams = {
  readonly clusterId: string;
  /** Those that the user has selected stay, unless it is given. */
  readonly namespaces?: readonly string[] | "all" | undefined;
};

export type KubeResourceListNavigationParams = KubeResourceListOfKindNavigationParams & {
  readonly kind: KubeResourceKind;
};

/** Shows a list without connecting its cluster. Rejects for a kind that has none. */
export const showKubeResourceListInjectionToken =
  getServiceInjectionToken<(list: KubeResourceListNavigationParams) => Promise<void>>(
    "show-kube-resource-list",
  );

/** Whether the navigator, where the user may have drilled into something, shows a list. Of custom resources that is not known. */
export const kubeResourceListIsReachableInjectionToken = getServiceInjectionToken<
  (list: KubeResourceListNavigationParams) => Reactive<boolean>
>("kube-resource-list-is-reachable");

const getListNavigationBunch = <Params extends KubeResourceListOfKindNavigationParams>(
  kind: NavigationTargetKind<Params>,
  toList: (params: Params) => KubeResourceListNavigationParams,
) =>
  getNavigationTargetInjectableBunch({
    kind,
    preconditions: [
      // In a window of its own, the list itself says whether its cluster is connected.
      { ...clusterIsConnected, notAwaitedInWindowOfItsOwn: true },
    ],
    navigate: {
      consumptions: [showKubeResourceListInjectionToken],
      instantiate: (di) => () => (params) =>
        di.inject(showKubeResourceListInjectionToken)()(toList(params)),
    },
    isReachable: {
      consumptions: [kubeResourceListIsReachableInjectionToken],
      instantiate: (di) => () => (params) =>
        di.inject(kubeResourceListIsReachableInjectionToken)()(toList(params)),
    },
    describe: (params) => `${toList(params).kind} list`,
  });

/** Lets users navigate to the lists of a kind, under a kind of places of its own. */
export const getKubeResourceListNavigationTargetBunch = ({
  kind,
  resourceKind,
}: {
  readonly kind: NavigationTargetKind<KubeResourceListOfKindNavigationParams>;
  readonly resourceKind: KubeResourceKind;
}) => getListNavigationBunch(kind, (params) => ({ ...params, kind: resourceKind }));

/** The list of a kind that is known only while the application runs. */
export const kubeResourceListNavigationTargetKind =
  getNavigationTargetKind<KubeResourceListNavigationParams>()("kube-resource-list");
export const navigateToKubeResourceListInjectionToken = navigateToInjectionToken.for(
  kubeResourceListNavigationTargetKind,
);

export const kubeResourceListNavigation = getListNavigationBunch(
  kubeResourceListNavigationTargetKind,
  (params) => params,
);

export type KubeResourceEditorNavigationParams = {
  readonly clusterId: string;
  readonly kind: KubeResourceKind;
  readonly apiVersion: KubernetesApiVersion;
  readonly ref: ResourceDescriptor;
};

export const kubeResourceEditorNavigationTargetKind =
  getNavigationTargetKind<KubeResourceEditorNavigationParams>()("kube-resource-editor");

/** Opens the YAML of an object in the dock of its cluster. */
export const navigateToKubeResourceEditorInjectionToken = navigateToInjectionToken.for(
  kubeResourceEditorNavigationTargetKind,
);

/** Leads to the list of a kind. A right-click offers what else can be done with that list. */
export const KubeResourceListLink = getInjectionTokenComponent2<
  KubeResourceListNavigationParams & { readonly children?: ReactNode }
>({ id: "kube-resource-list-link" })();

export const kubeResourceListLinkMenuKind = getDropDownMenuKind<KubeResourceListNavigationParams>()(
  "kube-resource-list-link-menu",
);
