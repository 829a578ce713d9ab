import { computed } from "mobx";
import type { ComponentType } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { type AnyToken, getInjectionToken2 } from "#core/container/injection-token.ts";
import { spawnSubWindowInjectionToken } from "#shell/sub-windows/contracts.ts";
import {
  getSubWindowKindId,
  openSubWindowInjectionToken,
  resolveSubWindowConfiguration,
  type SubWindowConfiguration,
  type SubWindowContentProps,
  type SubWindowKind,
  subWindowContentInjectionToken,
} from "../contracts.ts";
import { getReachingInjectableBunch } from "../reaching.ts";
import { getReopeningInjectableBunch, type Reopening } from "../reopening.ts";

/**
 * Registers a kind of sub-windows:
 *
 *     export const podLogsWindowInjectableBunch = getSubWindowKindInjectableBunch({
 *       kind: podLogsWindowKind,
 *       Component: PodLogs,
 *       configuration: {
 *         title: ({ podId }) => `Logs of ${podId}`,
 *         defaultWidth: 800, defaultHeight: 600, minWidth: 400, minHeight: 300,
 *       },
 *     });
 *
 *     const openPodLogs = di.inject(podLogsWindowInjectableBunch.openSubWindow);
 *     await openPodLogs({ id: pod.id, params: { podId: pod.id } });
 */
export const getSubWindowKindInjectableBunch = <
  Params,
  Described = Params,
  const DescribeConsumptions extends readonly AnyToken[] = readonly [],
  const ReopenConsumptions extends readonly AnyToken[] = readonly [],
>({
  kind,
  Component,
  configuration,
  reopening = {},
}: {
  readonly kind: SubWindowKind<Params>;
  /** What its windows show. */
  readonly Component: ComponentType<SubWindowContentProps<Params>>;
  readonly configuration: SubWindowConfiguration<Params>;
  /** How windows are kept and opened again: by their parameters unless given, and not at all if false. */
  readonly reopening?:
    | Reopening<Params, Described, DescribeConsumptions, ReopenConsumptions>
    | false;
}) => {
  const windowOfKind = getInjectable2({
    id: `sub-window-of-${kind}`,
    // Ids are mostly new ones.
    maxCacheSize: 100,
    instantiate: (di) => (id: string) => {
      const window = { kind: getSubWindowKindId(kind, di.scopeIds), id };

      return computed(() => window);
    },
  });

  const version = reopening ? (reopening.version ?? 0) : undefined;

  const openSubWindow = getInjectable2({
    id: `open-sub-window-${kind}`,
    injectionToken: ({ scopeIds }) => openSubWindowInjectionToken.for(kind).for(scopeIds),
    consumptions: [spawnSubWindowInjectionToken],
    instantiate: (di) => {
      const spawn = di.inject(spawnSubWindowInjectionToken);

      return () =>
        ({ id, params, ...options }) =>
          spawn()({
            ...options,
            window: di.inject(windowOfKind)(id).get(),
            params,
            configuration: resolveSubWindowConfiguration(configuration, params),
            version,
          });
    },
  });

  return getInjectableBunch({
    _private: getInjectableBunch({ windowOfKind }),
    ...getReachingInjectableBunch(kind, windowOfKind),
    content: getInjectable2({
      id: `sub-window-content-${kind}`,
      injectionToken: ({ scopeIds }) => subWindowContentInjectionToken.for(kind).for(scopeIds),
      instantiate: () => () => Component,
    }),
    openSubWindow,
    reopening: reopening && getReopeningInjectableBunch(kind, reopening, openSubWindow),
  });
};

/** A control in the bar at the top of sub-windows. */
export type SubWindowHeaderBarItem = {
  readonly side: "left" | "right";
  /** Ascending from left to right. */
  readonly orderNumber: number;
  /** Only windows of this kind show it; all do unless given. */
  readonly kindId?: string;
  readonly Component: ComponentType<SubWindowContentProps>;
};

export const subWindowHeaderBarItemInjectionToken = getInjectionToken2<
  () => SubWindowHeaderBarItem
>({ id: "sub-window-header-bar-item", cardinality: "zero-or-many" })();

/** Puts a control into the windows of a kind that the same scope registers. */
export const getSubWindowHeaderBarItemInjectableBunch = <Params>({
  id,
  kind,
  Component,
  ...place
}: Pick<SubWindowHeaderBarItem, "side" | "orderNumber"> & {
  readonly id: string;
  readonly kind: SubWindowKind<Params>;
  readonly Component: ComponentType<SubWindowContentProps<Params>>;
}) =>
  getInjectableBunch({
    item: getInjectable2({
      id,
      injectionToken: subWindowHeaderBarItemInjectionToken,
      instantiate: (di) => () => ({
        ...place,
        kindId: getSubWindowKindId(kind, di.scopeIds),
        // Windows of the kind have been opened with its parameters.
        Component: Component as ComponentType<SubWindowContentProps>,
      }),
    }),
  });

/** The scoped ids of the kinds whose windows have arrows for going back and forward. */
export const subWindowHistoryNavigationInjectionToken = getInjectionToken2<() => string>({
  id: "sub-window-history-navigation",
  cardinality: "zero-or-many",
})();

/** Gives the windows of a kind that the same scope registers arrows for going back and forward. */
export const getSubWindowHistoryNavigationInjectableBunch = <Params>({
  kind,
}: {
  readonly kind: SubWindowKind<Params>;
}) =>
  getInjectableBunch({
    navigation: getInjectable2({
      id: `sub-window-history-navigation-${kind}`,
      injectionToken: subWindowHistoryNavigationInjectionToken,
      instantiate: (di) => () => getSubWindowKindId(kind, di.scopeIds),
    }),
  });
