/*
 * Turns the declaration of one kind of tabs into injectables that present, open, look up, focus
 * and forget its tabs, under tokens narrowed by host, kind and scope ids. The host does the
 * showing and is reached through tokens of its own, which are given a kind id built from the kind
 * and the same scope ids. Opening puts the tab's key into a shared observable set before its first
 * await, and both lookups consult that set as well as the host, so a tab counts as open while it
 * is still being prepared. A smaller helper registers the handler for tabs dragged out of the
 * window.
 */
import { computed, runInAction } from "mobx";
import type { ComponentType } from "react";
import type { ScopeIds } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import type { AnyToken } from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import {
  focusTabInHostInjectionToken,
  focusTabInjectionToken,
  forgetTabInjectionToken,
  getTabKindId,
  type OpenTabOptions,
  openTabInjectionToken,
  presentTabInjectionToken,
  type TabHostKind,
  type TabKind,
  type TabProps,
  type TabToLookUp,
  tabDraggedOutOfWindowInjectionToken,
  tabIsOpenInHostInjectionToken,
  tabIsOpenInHostReactiveInjectionToken,
  tabIsOpenInjectionToken,
  tabIsOpenReactiveInjectionToken,
  tabPresentationInjectionToken,
} from "../contracts.ts";
import { getReopeningInjectableBunch, type Reopening } from "./reopening.ts";
import { getTabKey, tabsBeingOpenedInjectable } from "./tabs-being-opened.ts";

/**
 * Registers a kind of tabs:
 *
 *     export const podLogsTab = getTabKindInjectableBunch({
 *       tabHostKind: dockTabHostKind,
 *       kind: podLogsTabKind,
 *       Component: PodLogs,
 *       Title: PodLogsTitle,
 *     });
 *
 *     await di.inject(podLogsTab.openTab)({ tabHostId: clusterId, tabId: pod.id, input: { podId: pod.id } });
 */
export const getTabKindInjectableBunch = <
  Input,
  const CreateConsumptions extends readonly AnyToken[] = readonly [],
  const CloseConsumptions extends readonly AnyToken[] = readonly [],
  const DescribeConsumptions extends readonly AnyToken[] = readonly [],
>({
  tabHostKind: host,
  kind,
  Component,
  Title,
  onTabCreate,
  onTabClose,
  reopening,
  scopeIds: givenScopeIds,
}: {
  /**
   * Narrows the tokens below to one host, and is part of each tab's key, so equal tab ids in two
   * hosts don't collide.
   */
  readonly tabHostKind: TabHostKind;
  readonly kind: TabKind<Input>;
  /** Fills the tab while it is selected. */
  readonly Component: ComponentType<TabProps>;
  /** All that stands in the tab's header but its close button. */
  readonly Title: ComponentType<TabProps>;
  /** Called before a new tab is shown. The host doesn't keep the input: here the kind does. */
  readonly onTabCreate?: Instantiable<
    () => (options: OpenTabOptions<Input>) => Promise<unknown>,
    CreateConsumptions
  >;
  /** Called once a tab is gone for good, and not when it moves elsewhere. */
  readonly onTabClose?: Instantiable<
    () => (tab: TabToLookUp) => Promise<unknown>,
    CloseConsumptions
  >;
  /** How a tab is opened afresh, as a saved layout does. */
  readonly reopening?: Reopening<Input, DescribeConsumptions>;
  /** Those that hosts know the kind by, where they are not those of the feature that registers it. */
  readonly scopeIds?: ScopeIds;
}) => {
  // Both the tokens and the kind ids go through this. If one place used the scope's own ids and
  // another the given ones, a tab would be opened under one kind id and looked up under another.
  const getScopeIds = ({ scopeIds }: { readonly scopeIds: ScopeIds }) => givenScopeIds ?? scopeIds;
  // Keeps injectable ids apart between kinds: host "dock" and kind "logs" would give
  // "open-tab-dock-logs".
  const suffix = `${host}-${kind}`;
  // Stays undefined when the kind has no such hook, which is why the callers below guard it with
  // `&&`.
  const create =
    onTabCreate && getInjectableForInstantiable(`tab-on-create-${suffix}`, onTabCreate);
  const close = onTabClose && getInjectableForInstantiable(`tab-on-close-${suffix}`, onTabClose);

  // Kept in a constant because the reopening bunch injects this same injectable to open a
  // described tab again.
  const openTab = getInjectable2({
    id: `open-tab-${suffix}`,
    injectionToken: (scope) => openTabInjectionToken.for(host).for(kind).for(getScopeIds(scope)),
    consumptions: [presentTabInjectionToken, tabIsOpenInHostInjectionToken],
    // Rejects when the tab is open or being opened, and otherwise resolves once the host has
    // presented it. Callers that would rather show an existing tab have to ask whether it is open
    // first.
    instantiate: (di) => () => {
      const tabsBeingOpened = di.inject(tabsBeingOpenedInjectable)();

      return async (options: OpenTabOptions<Input>) => {
        const { tabHostId, tabId, input, target } = options;
        // Hosts know a tab by this full kind id, not by the bare kind. The lookups and focusing
        // build it the same way.
        const tab = { tabHostId, kind: getTabKindId(kind, getScopeIds(di)), tabId };
        const key = getTabKey(host, tab);
        const refuse = () => {
          throw new Error(
            `Tried to open tab "${tabId}" of kind "${tab.kind}", but it is already open.`,
          );
        };

        // Stands outside the `try` on purpose: a refusal inside it would run the `finally` and
        // delete the key that belongs to the opening still under way.
        if (tabsBeingOpened.has(key)) {
          refuse();
        }

        // Nothing is awaited between the check and this line, so of two calls made in a row for
        // the same tab the first adds the key and the second finds it and throws. Adding it after
        // the host has answered would let both through.
        runInAction(() => tabsBeingOpened.add(key));

        try {
          // Catches tabs that were presented earlier, whose keys have left the set. Throwing here
          // still passes through the `finally`, so the key doesn't linger.
          if (await di.inject(tabIsOpenInHostInjectionToken.for(host))()(tab)) {
            refuse();
          }

          // Has to finish before the host presents the tab, so that what the hook prepares is
          // there when the component first renders. If the hook rejects, the tab isn't presented
          // and the error reaches the caller.
          await (create && di.inject(create)()(options));
          await di.inject(presentTabInjectionToken.for(host))()({
            ...tab,
            input,
            ...(target !== undefined && { target }),
          });
        } finally {
          // Runs on success and failure alike. A key left behind would make the tab count as open
          // and refuse each later attempt. It needs an action of its own, since an action doesn't
          // extend over an await.
          runInAction(() => tabsBeingOpened.delete(key));
        }
      };
    },
  });

  // Gives a computed value instead of a promise, for observers that are to follow the tab as it
  // opens and closes.
  const isOpenReactive = getInjectable2({
    id: `tab-is-open-reactive-${suffix}`,
    injectionToken: (scope) =>
      tabIsOpenReactiveInjectionToken.for(host).for(kind).for(getScopeIds(scope)),
    consumptions: [tabIsOpenInHostReactiveInjectionToken],
    instantiate: (di) => () => {
      const tabsBeingOpened = di.inject(tabsBeingOpenedInjectable)();

      return ({ tabHostId, tabId }: TabProps) => {
        const tab = { tabHostId, kind: getTabKindId(kind, getScopeIds(di)), tabId };
        const isOpen = di.inject(tabIsOpenInHostReactiveInjectionToken.for(host))()(tab);

        // The set is observable, so this is worked out again when the key comes or goes. While the
        // key is there `||` stops at it; once it is deleted, the host's value is read and tracked
        // from then on.
        return computed(() => tabsBeingOpened.has(getTabKey(host, tab)) || isOpen.get());
      };
    },
  });

  // The hooks are registered along with the rest, under `_private`, because opening and forgetting
  // inject them.
  return getInjectableBunch({
    _private: getInjectableBunch({ create, close }),
    presentation: getInjectable2({
      id: `tab-presentation-${suffix}`,
      injectionToken: (scope) =>
        tabPresentationInjectionToken.for(host).for(kind).for(getScopeIds(scope)),
      instantiate: () => () => ({ Component, Title }),
    }),
    openTab,
    tabIsOpen: getInjectable2({
      id: `tab-is-open-${suffix}`,
      injectionToken: (scope) =>
        tabIsOpenInjectionToken.for(host).for(kind).for(getScopeIds(scope)),
      consumptions: [tabIsOpenInHostInjectionToken],
      // Answers for the moment of the call. The host is asked only if the tab's key isn't in the
      // set.
      instantiate:
        (di) =>
        () =>
        async ({ tabHostId, tabId }: TabProps) => {
          const tab = { tabHostId, kind: getTabKindId(kind, getScopeIds(di)), tabId };

          return (
            di.inject(tabsBeingOpenedInjectable)().has(getTabKey(host, tab)) ||
            di.inject(tabIsOpenInHostInjectionToken.for(host))()(tab)
          );
        },
    }),
    tabIsOpenReactive: isOpenReactive,
    focusTab: getInjectable2({
      id: `focus-tab-${suffix}`,
      injectionToken: (scope) => focusTabInjectionToken.for(host).for(kind).for(getScopeIds(scope)),
      consumptions: [focusTabInHostInjectionToken],
      // Leaves the work to the host, and looks neither at the set nor at whether the tab is open.
      instantiate:
        (di) =>
        () =>
        async ({ tabHostId, tabId }: TabProps) =>
          di.inject(focusTabInHostInjectionToken.for(host))()({
            tabHostId,
            kind: getTabKindId(kind, getScopeIds(di)),
            tabId,
          }),
    }),
    forgetTab: getInjectable2({
      id: `forget-tab-${suffix}`,
      injectionToken: (scope) =>
        forgetTabInjectionToken.for(host).for(kind).for(getScopeIds(scope)),
      // Runs the kind's closing hook and nothing else: it doesn't ask the host to remove the tab.
      // Without a hook it simply resolves.
      instantiate: (di) => () => async (tab: TabToLookUp) => {
        await (close && di.inject(close)()(tab));
      },
    }),
    reopening:
      reopening && getReopeningInjectableBunch(host, kind, reopening, openTab, getScopeIds),
  });
};

/** Takes the tabs that users let go of outside the window: those of the main view. */
export const getTabDraggedOutOfWindowInjectableBunch = <
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  id,
  tabHostKind,
  handle,
}: {
  /**
   * Names the public handler; the injectable it delegates to gets "-handle" appended, so
   * "tear-off" goes with "tear-off-handle".
   */
  readonly id: string;
  readonly tabHostKind: TabHostKind;
  /** The strip still has the tab, and keeps it unless this releases it. */
  readonly handle: Instantiable<
    () => (options: { readonly tab: TabToLookUp }) => Promise<unknown>,
    Consumptions
  >;
}) => {
  const handleInjectable = getInjectableForInstantiable(`${id}-handle`, handle);

  return getInjectableBunch({
    _private: getInjectableBunch({ handle: handleInjectable }),
    handler: getInjectable({
      id,
      injectionToken: tabDraggedOutOfWindowInjectionToken.for(tabHostKind),
      // Passes on the instantiated handler itself, so callers of the token reach `handle` with
      // nothing in between.
      instantiate: (di) => di.inject(handleInjectable),
    }),
  });
};
