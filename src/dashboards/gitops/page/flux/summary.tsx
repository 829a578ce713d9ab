/*
 * Shows cards that count the objects of Flux by state. getCard makes an observer component for
 * some kinds: it takes the followed objects of the cluster, keeps the kinds that the cluster
 * serves, and hands their objects to countFluxStates. FluxSummaryCard turns the result into
 * "ready/total" and chips with names. The exported cards differ only in id, title, icon and kinds,
 * and they render again when the objects or the known resources change.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import { clusterKnownResourcesInjectionToken } from "#kube/clusters/contracts.ts";
import { getKubeResourceKind } from "#kube/kind-registry/contracts.ts";
import { getNameOfKind } from "#kube/kind-registry/display-names/contracts.ts";
import { HelmRelease, Kustomization } from "#kube/kinds/flux/deployers.ts";
import type { FluxObject } from "#kube/kinds/flux/flux-object.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { showEphemeralTabInjectionToken } from "#resources/tabs/contracts.ts";
import type { KubeResourceListNavigationParams } from "#resources/tabs/navigation/contracts.ts";
import {
  AutoRenewIcon,
  CloudIcon,
  ErrorOutlineIcon,
  FolderIcon,
  KubernetesTillerCrestIcon,
  PauseCircleIcon,
  StorageIcon,
} from "#ui/components/icons/named-icons.tsx";
import { getReasonOfMissingNumbers } from "../followed-kinds.ts";
import { SummaryCard } from "../summary-card.tsx";
import { fluxImageKinds, fluxObjectsInjectable, fluxSourceKinds } from "./flux-objects.ts";
import { getFluxState } from "./flux-state.ts";

/**
 * The three lists hold scoped names, as their chips show both the names and their number. Ready
 * objects have no chip, so a number is enough.
 */
type SummaryCounts = {
  readonly ready: number;
  readonly total: number;
  readonly failing: readonly string[];
  readonly reconciling: readonly string[];
  readonly suspended: readonly string[];
};

/** What waits for another is still being reconciled. */
const countFluxStates = (objects: readonly FluxObject[]): SummaryCounts => {
  // A state that no object has is missing from the map, which is why getNames falls back to an
  // empty list.
  const byState = Map.groupBy(objects, getFluxState);
  const getNames = (state: ReturnType<typeof getFluxState>) =>
    (byState.get(state) ?? []).map((object) => object.getScopedName());

  // With two objects ready, one failing, one reconciling and one waiting, the card says "2/5",
  // with one failing and two reconciling. Those that wait come last among the names.
  return {
    ready: getNames("ready").length,
    total: objects.length,
    failing: getNames("failing"),
    reconciling: [...getNames("reconciling"), ...getNames("waiting")],
    suspended: getNames("suspended"),
  };
};

/** How many objects of Flux are ready, and how many are not for which reason. */
export const FluxSummaryCard = ({
  counts: { ready, total, failing, reconciling, suspended },
  breakdown,
  ...props
}: {
  readonly id: string;
  readonly title: string;
  readonly counts: SummaryCounts;
  readonly icon: ReactNode;
  /** What the total is made of. */
  readonly breakdown: string;
  /** Stands in the place of the counts while they are not known. */
  readonly note?: string | undefined;
  readonly onClick?: (() => unknown) | undefined;
  readonly list?: KubeResourceListNavigationParams | undefined;
}) => (
  <SummaryCard
    {...props}
    primary={{ value: `${ready}/${total}`, label: "ready", tooltip: breakdown }}
    chips={[
      {
        key: "failing",
        count: failing.length,
        label: "failing",
        color: "critical",
        Icon: ErrorOutlineIcon,
        names: failing,
      },
      {
        key: "reconciling",
        count: reconciling.length,
        label: "reconciling",
        color: "primary",
        Icon: AutoRenewIcon,
        names: reconciling,
      },
      {
        key: "suspended",
        count: suspended.length,
        label: "suspended",
        color: "warning",
        Icon: PauseCircleIcon,
        names: suspended,
      },
    ]}
  />
);

/**
 * The least that a card needs of a class: the kind to pick objects by, and the base path to see
 * whether the cluster serves it.
 */
type KindClass = { readonly kind: string; readonly apiBase: string };

/** The card of some kinds. A click shows the list of the first one that has something in it. */
const getCard = (id: string, title: string, icon: ReactNode, kinds: readonly KindClass[]) =>
  observer(({ clusterId }: ClusterTab) => {
    // All hooks run before the card decides whether to show anything, as React needs them in the
    // same order on each render.
    const followed = useInject(fluxObjectsInjectable, clusterId);
    const objects = followed.items.get();
    const known = useInject(clusterKnownResourcesInjectionToken, clusterId);
    const showTab = useInject(showEphemeralTabInjectionToken);
    // Kinds that the cluster doesn't serve drop out here, and thus also from the counts, the
    // breakdown, the note and the click. The order of the given kinds is kept.
    const served = kinds.flatMap((kindClass) => {
      const resource = toResourcePath(kindClass.apiBase) ?? "";

      return known.has(resource)
        ? [{ kindClass, resource, items: objects.filter(({ kind }) => kind === kindClass.kind) }]
        : [];
    });
    // Of three kinds with 0, 2 and 5 objects, a click opens the list of the second. With no
    // objects at all it opens the first served one, and with no served kind there is no target and
    // the card renders nothing.
    const target = served.find(({ items }) => items.length > 0) ?? served[0];
    // A single object is enough for the counts to be shown without a note, even while other kinds
    // are still loading or can't be read.
    const hasItems = served.some(({ items }) => items.length > 0);

    return (
      target && (
        <FluxSummaryCard
          id={id}
          title={title}
          icon={icon}
          note={
            !hasItems
              ? getReasonOfMissingNumbers(
                  followed,
                  served.map(({ kindClass }) => kindClass),
                )
              : undefined
          }
          counts={countFluxStates(served.flatMap(({ items }) => items))}
          breakdown={served
            .map(({ kindClass, items }) => `${items.length} ${getNameOfKind(kindClass)}`)
            .join(", ")}
          onClick={() => showTab({ clusterId, resource: target.resource })}
          {...(kinds.length === 1 && {
            list: {
              clusterId,
              kind: getKubeResourceKind(target.kindClass.kind),
              namespaces: "all",
            },
          })}
        />
      )
    );
  });

/**
 * The lists of declared kinds carry more than getCard takes, so only the classes are passed on.
 */
const toClasses = (kinds: readonly { readonly kindClass: KindClass }[]) =>
  kinds.map(({ kindClass }) => kindClass);

/**
 * A card for exactly one given kind also gets "list", for that kind in all namespaces. Cards for
 * more kinds only have the click.
 */
export const KustomizationsCard = getCard("kustomizations", "Kustomizations", <FolderIcon />, [
  Kustomization,
]);
export const HelmReleasesCard = getCard(
  "helm-releases",
  "Helm Releases",
  <KubernetesTillerCrestIcon />,
  [HelmRelease],
);
export const SourcesCard = getCard(
  "sources",
  "Sources",
  <StorageIcon />,
  toClasses(fluxSourceKinds),
);
export const ImageAutomationCard = getCard(
  "image-automation",
  "Image Automation",
  <CloudIcon />,
  toClasses(fluxImageKinds),
);
