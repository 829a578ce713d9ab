/*
 * Builds the model and the list behind a panel of recent events. Events of a cluster are narrowed
 * to those about wanted API versions and sorted, then narrowed by the search text, and last by the
 * warnings switch. Each step is a computed value over the one before, so a change of text or
 * switch doesn't sort again.
 */
import {
  computed,
  type IComputedValue,
  type IObservableValue,
  observable,
  runInAction,
} from "mobx";
import type { Di } from "#core/container/di.ts";
import { eventKindBunch, type KubeEvent } from "#kube/kinds/event/event.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { showKubeDetailsPanelForRefInjectionToken } from "#resources/details/contracts.ts";
import { eventColumns } from "./event-columns.tsx";
import { type FollowedKinds, followKinds } from "./followed-kinds.ts";
import { getPanelListBunch } from "./panel-list.ts";

type ActivityModel = Pick<FollowedKinds<never>, "areLoaded" | "missing"> & {
  /** The latest first. */
  readonly visibleItems: IComputedValue<readonly KubeEvent[]>;
  /**
   * Disregards the search text and the warnings switch.
   */
  readonly hasNoEvents: IComputedValue<boolean>;
  /** In the view that the filter text gives. */
  readonly warningCount: IComputedValue<number>;
  readonly warningsActive: IObservableValue<boolean>;
  readonly searchText: IObservableValue<string>;
  readonly toggleWarnings: () => void;
  readonly openEvent: (event: KubeEvent) => unknown;
};

/**
 * An event without either time yields an empty text, which sorts behind all others.
 */
const getTime = (event: KubeEvent) =>
  event.getLastTimestamp() ?? event.metadata.creationTimestamp ?? "";

/**
 * Follows the events first, then shares their loading state with the caller unchanged.
 */
const createActivityModel = async (
  di: Di,
  { clusterId, tabId }: ClusterTab,
  isAbout: (apiVersion: string) => boolean,
): Promise<ActivityModel> => {
  const { items, areLoaded, missing } = await followKinds(di, clusterId, [eventKindBunch]);
  const openObject = await di.inject(showKubeDetailsPanelForRefInjectionToken, {
    clusterId,
    tabId,
  });
  const warningsActive = observable.box(false);
  const searchText = observable.box("");

  // Comparing the other with the one turns the order round, so the newest stands first. The times
  // are compared as text.
  const all = computed(() =>
    items
      .get()
      .filter(({ involvedObject }) => isAbout(involvedObject.apiVersion ?? ""))
      .toSorted((one, other) => getTime(other).localeCompare(getTime(one))),
  );
  // An empty search text is part of every text, so it keeps all events, even those whose object
  // has no kind, namespace or name. Otherwise one matching field is enough: "POD" finds kind
  // "Pod".
  const found = computed(() => {
    const wanted = searchText.get().trim().toLowerCase();

    return all
      .get()
      .filter(({ involvedObject: { kind = "", namespace = "", name = "" } }) =>
        [kind, namespace, name].some((text) => text.toLowerCase().includes(wanted)),
      );
  });

  // The warning count comes from the found events, not the visible ones, so it stays the same when
  // the switch is flipped.
  return {
    areLoaded,
    missing,
    visibleItems: computed(() =>
      warningsActive.get() ? found.get().filter((event) => event.isWarning()) : found.get(),
    ),
    hasNoEvents: computed(() => all.get().length === 0),
    warningCount: computed(() => found.get().filter((event) => event.isWarning()).length),
    warningsActive,
    searchText,
    // MobX wants observable state to be changed inside an action.
    toggleWarnings: () => runInAction(() => warningsActive.set(!warningsActive.get())),
    openEvent: ({ involvedObject: { name = "", ...reference } }) =>
      openObject({ ...reference, name }),
  };
};

/** The events of late about some objects of a cluster, with the list that shows them. */
export const getActivityBunch = (id: string, isAbout: (apiVersion: string) => boolean) =>
  getPanelListBunch(id, (di, tab) => createActivityModel(di, tab, isAbout), eventColumns);

export type ActivityBunch = ReturnType<typeof getActivityBunch>;
