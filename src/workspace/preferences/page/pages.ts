import { computed, type IComputedValue, observable } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import {
  extensionsPreferenceNavigationGroupId,
  generalPreferenceNavigationGroupId,
  type PreferenceNavigationGroup,
  type PreferenceNavigationItem,
  pendingSectionIdInjectionToken,
  preferenceNavigationGroupInjectionToken,
  preferenceNavigationItemInjectionToken,
} from "../contracts.ts";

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

type GroupWithPages = PreferenceNavigationGroup & {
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
      const pages = orderByOrderNumber(allPages.get().filter((page) => isVisible(page)));

      return orderByOrderNumber(allGroups.get())
        .map((group) => ({ ...group, pages: pages.filter(({ groupId }) => groupId === group.id) }))
        .filter((group) => group.pages.length > 0);
    });
  },
);

/** The `pathId` of the page that was opened last. */
export const openedPageIdInjectable = make("opened-preference-page-id", () =>
  observable.box<string | undefined>(),
);

/** The page that was opened, or else the first. */
export const shownPageInjectable = make("shown-preference-page", (di) => {
  const pagesByGroup = di.inject(pagesByGroupInjectable);
  const openedPageId = di.inject(openedPageIdInjectable);

  return computed(() => {
    const pages = pagesByGroup.get().flatMap((group) => group.pages);

    return pages.find(({ pathId }) => pathId === openedPageId.get()) ?? pages[0];
  });
});

export const pendingSectionIdInjectable = provide(pendingSectionIdInjectionToken, () =>
  observable.box<string | undefined>(),
);
