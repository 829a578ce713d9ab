/*
 * Draws the three Argo summary cards, for applications, application sets and rollouts, out of one
 * factory. Each card filters the objects followed for its cluster down to its own kind, counts
 * them, and breaks the count down into chips by state. What differs between the cards is the class
 * of the kind, how the states are read from an object, and whether there are buttons for actions.
 * A card renders nothing in a cluster that does not know its resource.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import { clusterKnownResourcesInjectionToken } from "#kube/clusters/contracts.ts";
import { getKubeResourceKind } from "#kube/kind-registry/contracts.ts";
import { Application, ApplicationSet } from "#kube/kinds/argo/argo-cd.ts";
import { Rollout } from "#kube/kinds/argo/rollout.ts";
import type { KindClass } from "#kube/kinds/declare-kind.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { showEphemeralTabInjectionToken } from "#resources/tabs/contracts.ts";
import {
  FolderIcon,
  InsertDriveFileIcon,
  SplitScreenIcon,
} from "#ui/components/icons/named-icons.tsx";
import { getReasonOfMissingNumbers } from "../followed-kinds.ts";
import { SummaryCard } from "../summary-card.tsx";
import { ApplicationButtons } from "./app-buttons.tsx";
import { type ArgoObject, argoObjectsInjectable } from "./argo-objects.ts";
import { getLook } from "./looks.ts";
import { getAttentionRow } from "./trouble.ts";

export const ArgoSummaryCard = SummaryCard;

/**
 * What one card needs beyond the shared drawing. The type parameter ties the class to the
 * callbacks, so that `getStates` and `renderActions` receive objects of exactly that kind.
 */
type CardKind<Item extends ArgoObject> = {
  readonly id: string;
  readonly title: string;
  readonly icon: ReactNode;
  /** What one of them is called: "application" */
  readonly thing: string;
  readonly kindClass: KindClass<Item>;
  /**
   * One object may give several states, and undefined stands for a state that it does not report.
   * The strings have to match the keys of `stateLabels` exactly to be counted.
   */
  readonly getStates: (item: Item) => readonly (string | undefined)[];
  readonly renderActions?: (clusterId: string, items: readonly Item[]) => ReactNode;
};

/**
 * The order of the keys is the order of the chips. A state that is not listed here, such as
 * "Healthy" or "Synced", gets no chip, though its object still counts in the total.
 */
const stateLabels: Readonly<Record<string, string>> = {
  OutOfSync: "out of sync",
  Degraded: "degraded",
  Missing: "missing",
  Unknown: "unknown",
  Paused: "paused",
  Suspended: "suspended",
  Progressing: "progressing",
};

const getCard = <Item extends ArgoObject>({
  id,
  title,
  icon,
  thing,
  kindClass,
  getStates,
  renderActions,
}: CardKind<Item>) => {
  const resource = toResourcePath(kindClass.apiBase) ?? "";

  // All injections come before the early return below, because React needs the same hooks to run
  // in the same order on every render.
  return observer(({ clusterId }: ClusterTab) => {
    const known = useInject(clusterKnownResourcesInjectionToken, clusterId);
    const followed = useInject(argoObjectsInjectable, clusterId);
    const showTab = useInject(showEphemeralTabInjectionToken);
    // The followed objects mix the kinds of Argo, so `instanceof` both picks those of this card
    // and narrows their type.
    const items = followed.items
      .get()
      .filter((object): object is Item => object instanceof kindClass);

    if (!known.has(resource)) {
      return null;
    }

    return (
      <ArgoSummaryCard
        id={id}
        title={title}
        icon={icon}
        note={items.length === 0 ? getReasonOfMissingNumbers(followed, [kindClass]) : undefined}
        primary={{ value: items.length, label: items.length === 1 ? thing : `${thing}s` }}
        chips={Object.entries(stateLabels).map(([state, stateLabel]) => {
          // An object counts once in a chip, even if both its sync and its health are "Unknown".
          // It may still count in several chips: an application that is OutOfSync and Degraded
          // adds one to each, so the chips can add up to more than the total.
          const names = items
            .filter((item) => getStates(item).includes(state))
            .map((item) => item.getScopedName());

          return {
            key: state,
            count: names.length,
            label: stateLabel,
            color: getLook(state).color,
            names,
          };
        })}
        onClick={() => showTab({ clusterId, resource })}
        list={{ clusterId, kind: getKubeResourceKind(kindClass.kind), namespaces: "all" }}
        actions={items.length > 0 && renderActions?.(clusterId, items)}
      />
    );
  });
};

export const ApplicationsCard = getCard({
  id: "applications",
  title: "Applications",
  icon: <InsertDriveFileIcon />,
  thing: "application",
  kindClass: Application,
  getStates: (application) => [application.getSyncStatus(), application.getHealthStatus()],
  renderActions: (clusterId, apps) => <ApplicationButtons clusterId={clusterId} apps={apps} />,
});

export const ApplicationSetsCard = getCard({
  id: "application-sets",
  title: "Application Sets",
  icon: <FolderIcon />,
  thing: "application set",
  kindClass: ApplicationSet,
  // Takes the health from the attention row, so the chip agrees with the list of troubles:
  // "Degraded" while the set reports an error, and otherwise undefined, which no chip counts.
  getStates: (applicationSet) => [getAttentionRow(applicationSet)?.health],
});

export const RolloutsCard = getCard({
  id: "rollouts",
  title: "Rollouts",
  icon: <SplitScreenIcon />,
  thing: "rollout",
  kindClass: Rollout,
  getStates: (rollout) => [rollout.getPhase()],
});
