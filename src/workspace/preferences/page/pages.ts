/*
 * Works out which preference pages there are, how they are grouped and which of them is shown.
 * Contributed groups and pages are joined into one ordered list, and the shown page is looked up
 * in that list by the `pathId` that persisted state keeps. Opening a page just writes that
 * `pathId`, and whatever observes the shown page follows. The id of a pending section is apart
 * from this, in a plain box that is not persisted.
 */
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { isWindowIncomplete } from "#shell/window-messaging/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  extensionsPreferenceNavigationGroupId,
  generalPreferenceNavigationGroupId,
  type PreferenceNavigationGroup,
  type PreferenceNavigationItem,
  pendingSectionIdInjectionToken,
  preferenceNavigationGroupInjectionToken,
  preferenceNavigationItemInjectionToken,
} from "../contracts.ts";

/**
 * The first group has no label, so its pages stand in the navigation without a heading.
 */
const groups = [
  { id: generalPreferenceNavigationGroupId, orderNumber: 10 },
  { id: extensionsPreferenceNavigationGroupId, orderNumber: 20, label: "Extensions" },
];

export const preferenceNavigationGroupsBunch = getInjectableBunch(
  groups.map((group) =>
    getInjectable({
      id: `preference-navigation-group-${group.id}`,
      injectionToken: preferenceNavigationGroupInjectionToken,
      instantiate: () => group,
    }),
  ),
);

export type GroupWithPages = PreferenceNavigationGroup & {
  readonly pages: readonly PreferenceNavigationItem[];
};

/** The groups that have pages, each with them. */
export const pagesByGroupInjectable = make(
  "preference-pages-by-group",
  (di): IComputedValue<readonly GroupWithPages[]> => {
    const getInstances = di.inject(computedInjectManyInjectionToken);
    const allGroups = getInstances(preferenceNavigationGroupInjectionToken);
    const allPages = getInstances(preferenceNavigationItemInjectionToken);

    return computed(() => {
      // Sorted once, before the split: `filter` keeps the order, so the pages within each group
      // come out sorted too.
      const pages = orderByOrderNumber(allPages.get().filter((page) => isVisible(page)));

      // A page whose `groupId` matches no group drops out here. It can't be shown either, as the
      // shown page is sought in this result.
      return orderByOrderNumber(allGroups.get())
        .map((group) => ({ ...group, pages: pages.filter(({ groupId }) => groupId === group.id) }))
        .filter((group) => group.pages.length > 0);
    });
  },
);

/** The `pathId` of the page that was opened last, maybe before a restart. */
export const openedPageIdInjectable = make("opened-preference-page-id", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["preferences", "opened-page"],
    observable.box("", { deep: false }),
    (value) => typeof value === "string",
  ),
);

export const openPreferencePageInjectable = make("open-preference-page", (di) => {
  const openedPageId = di.inject(openedPageIdInjectable);

  return async (pathId: string): Promise<void> => {
    // The box can be written only once the persisted state has resolved, so a page that is opened
    // early waits here.
    const state = await openedPageId.promise();
    // What follows an `await` no longer runs in the action of a caller, so the write needs one of
    // its own.
    runInAction(() => state.set(pathId));
  };
});

/** The page that was opened, or else the first. None while that is not known, or is still on its way. */
export const shownPageInjectable = make("shown-preference-page", (di) => {
  const getInstances = di.inject(computedInjectManyInjectionToken);
  const pagesByGroup = di.inject(pagesByGroupInjectable);
  const openedPageId = di.inject(openedPageIdInjectable);

  return computed(() => {
    const pages = pagesByGroup.get().flatMap((group) => group.pages);
    const openedId = openedPageId.reactive.current()?.get();
    const opened = pages.find(({ pathId }) => pathId === openedId);
    // An id without a page may belong to a feature that has yet to add it. With "costs" stored and
    // just "map" present, nothing is shown while the window is incomplete, and "map" once it is
    // complete. The default "" waits for no page, so the first one shows at once.
    const isAwaited = openedId !== "" && isWindowIncomplete(getInstances);

    return opened ?? (openedId === undefined || isAwaited ? undefined : pages[0]);
  });
});

/**
 * Starts out as undefined, which means that no section waits to be scrolled to.
 */
export const pendingSectionIdInjectable = provide(pendingSectionIdInjectionToken, () =>
  observable.box<string | undefined>(),
);
