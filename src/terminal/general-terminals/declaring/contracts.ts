/*
 * Helps features to declare terminals and what goes with them: kinds of terminals, controls above
 * them, handlers and listeners, and tabs that hold one session each. Each helper turns plain
 * options into injectables on the tokens of the general terminals, where the code that shows
 * terminals can find them. A kind's startup function is the common source for opening a tab and
 * for showing a terminal in a view. For session tabs a persisted map links the tab to its input,
 * from creation through reopening until the tab is closed.
 */
import { type ObservableMap, runInAction } from "mobx";
import { type ComponentType, createElement } from "react";
import type { Injectable, Injectable2 } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di2 } from "#core/container/di.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import type { AnyToken } from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { Persisted } from "#storage/persisted-state/contracts.ts";
import type { TabHostKind, TabKind, TabProps } from "#workspace/tabs/contracts.ts";
import { getTabKindInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";
import {
  destroyTerminalSessionInjectionToken,
  type EveryTerminalToolbarItemProps,
  everyTerminalToolbarItemInjectionToken,
  getTerminalKindId,
  openTerminalInjectionToken,
  presentTerminalInjectionToken,
  revealTerminalInjectionToken,
  type StartTerminal,
  type TerminalInput,
  type TerminalKind,
  TerminalOfKindHost,
  type TerminalOfKindProps,
  type TerminalTabIconProps,
  type TerminalToolbarItemProps,
  terminalLinkHandlerInjectionToken,
  terminalOfKindInjectionToken,
  terminalStartupInjectionToken,
  terminalTabIconInjectionToken,
  terminalToolbarItemInjectionToken,
  terminalUserInputListenerInjectionToken,
} from "../contracts.ts";

/**
 * Declares a kind of terminals:
 *
 *     export const topTerminal = getTerminalInjectableBunch({
 *       kind: getTerminalKind<[host: string]>()("top"),
 *       startup: {
 *         instantiate: () => () => (host) => ({ title: host, command: `ssh ${shellQuote(host)} top` }),
 *       },
 *     });
 *
 *     await di.inject(topTerminal.openTerminal)()("build-server");
 */
export const getTerminalInjectableBunch = <
  Input extends TerminalInput,
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  kind,
  startup,
  TabIcon,
}: {
  /**
   * Part of each id and token below, so two kinds in the same scope need different names.
   */
  readonly kind: TerminalKind<Input>;
  /**
   * Gives the function that turns the input into a startup. That function is called anew for each
   * opening, and may answer with a promise.
   */
  readonly startup: Instantiable<() => StartTerminal<Input>, Consumptions>;
  /**
   * Without it no icon is registered for the kind.
   */
  readonly TabIcon?: ComponentType<TerminalTabIconProps<Input>>;
}) => {
  // The startup, the opener and the component below all inject this one, so the caller's options
  // are wrapped in a single place. The cast hides the consumptions from the compiler.
  const instantiable = getInjectableForInstantiable(
    `terminal-startup-${kind}-instantiable`,
    startup as unknown as Instantiable<() => StartTerminal<Input>>,
  );

  return getInjectableBunch({
    _private: getInjectableBunch({ instantiable }),
    startup: getInjectable2({
      id: `terminal-startup-${kind}`,
      // The scope ids come from where the bunch is registered, so the same kind in two scopes has
      // two separate tokens.
      injectionToken: ({ scopeIds }) => terminalStartupInjectionToken.for(kind).for(scopeIds),
      instantiate: (di) => () => di.inject(instantiable)(),
    }),
    openTerminal: getInjectable2({
      id: `open-terminal-${kind}`,
      injectionToken: ({ scopeIds }) => openTerminalInjectionToken.for(kind).for(scopeIds),
      consumptions: [presentTerminalInjectionToken],
      // The startup is awaited before anything is presented, so when it fails no terminal opens
      // and the caller gets the error. With the kind from the example above, calling it with
      // "build-server" passes on the input ["build-server"] and a startup with the title
      // "build-server".
      instantiate:
        (di) =>
        () =>
        async (...input: Input) =>
          di.inject(presentTerminalInjectionToken)()({
            kindId: getTerminalKindId(kind, di.scopeIds),
            input,
            startup: await di.inject(instantiable)()(...input),
          }),
    }),
    terminalOfKind: getInjectable2({
      id: `terminal-of-kind-${kind}`,
      injectionToken: ({ scopeIds }) => terminalOfKindInjectionToken.for(kind).for(scopeIds),
      // Each call makes a new component type. React mounts a component anew when its type changes,
      // so a view should get it once and keep it, not ask again on each render.
      instantiate: (di) => () => {
        const kindId = getTerminalKindId(kind, di.scopeIds);
        const start = di.inject(instantiable)();

        return ({ sessionId, input }: TerminalOfKindProps<Input>) =>
          createElement(TerminalOfKindHost, {
            sessionId,
            kindId,
            input,
            // Handed over as a function, so drawing this component doesn't run the startup by
            // itself; the host decides when to call it.
            getStartup: () => start(...input),
          });
      },
    }),
    ...(TabIcon && {
      tabIcon: getInjectable2({
        id: `terminal-tab-icon-${kind}`,
        injectionToken: ({ scopeIds }) => terminalTabIconInjectionToken.for(kind).for(scopeIds),
        instantiate: () => () => ({ Component: TabIcon }),
      }),
    }),
  });
};

/** Adds a control above all terminals, or above those of a kind in the same scope. */
export const getTerminalToolbarItemInjectable = <Input extends TerminalInput>({
  id,
  kind,
  orderNumber,
  Component,
}: { readonly id: string; readonly orderNumber?: number } & (
  | {
      /**
       * Leaving out the kind selects the token for all terminals. Such a control is given no
       * input, as it can't know what kind it stands above.
       */
      readonly kind?: undefined;
      readonly Component: ComponentType<EveryTerminalToolbarItemProps>;
    }
  | {
      /**
       * With a kind, the control also gets the terminal's input, typed as that of the kind.
       */
      readonly kind: TerminalKind<Input>;
      readonly Component: ComponentType<TerminalToolbarItemProps<Input>>;
    }
)) =>
  getInjectable2({
    id: `terminal-toolbar-item-${id}`,
    injectionToken: (({ scopeIds }: { readonly scopeIds: readonly string[] }) =>
      kind === undefined
        ? everyTerminalToolbarItemInjectionToken
        : terminalToolbarItemInjectionToken.for(kind).for(scopeIds)) as never,
    instantiate: () => () => ({ orderNumber, Component }),
  });

/**
 * What the helpers below take besides a name: the tokens to be injected, and the function that
 * makes the contribution.
 */
type Contribution<Contributed, Consumptions extends readonly AnyToken[]> = {
  /**
   * Narrows, for the compiler, what instantiate may inject. Left out, it counts as an empty list.
   */
  readonly consumptions?: Consumptions;
  /** Called once. */
  readonly instantiate: (di: Di2<Consumptions[number]>) => Contributed;
};

/**
 * Wraps a contribution in the shape that these tokens ask for, an injectable that gives a function
 * without arguments.
 */
const contribute = <Contributed, Consumptions extends readonly AnyToken[]>(
  id: string,
  injectionToken: AnyToken,
  { consumptions, instantiate }: Contribution<Contributed, Consumptions>,
): Injectable2<() => Contributed> =>
  getInjectable2({
    id,
    injectionToken,
    consumptions: consumptions ?? [],
    // The contribution is made here, outside the returned function, so each call of that function
    // gets the same one. State that its closure holds is therefore shared by those who use it.
    instantiate: (di) => {
      const contributed = instantiate(di as never);

      return () => contributed;
    },
  }) as Injectable2<() => Contributed>;

/** Handles links of terminals: `instantiate` gives the function that is called with a link. */
export const getTerminalLinkHandlerInjectable = <
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  kind,
  ...contribution
}: { readonly kind: string } & Contribution<(link: string) => unknown, Consumptions>) =>
  contribute(
    `terminal-link-handler-${kind}`,
    terminalLinkHandlerInjectionToken.for(kind),
    contribution,
  );

/**
 * The id only tells the listeners apart. A listener hears of typing in whatever terminal, and has
 * to pick out its own by the session id.
 */
export const getTerminalUserInputListenerInjectable = <
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  id,
  ...contribution
}: { readonly id: string } & Contribution<
  (input: { readonly sessionId: string }) => unknown,
  Consumptions
>) =>
  contribute(
    `terminal-user-input-listener-${id}`,
    terminalUserInputListenerInjectionToken,
    contribution,
  );

/** Lets `showTerminal` find the sessions that a view shows. */
export const getRevealTerminalInjectable = <
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  id,
  ...contribution
}: { readonly id: string } & Contribution<
  (sessionId: string) => MaybePromise<boolean>,
  Consumptions
>) => contribute(`reveal-terminal-${id}`, revealTerminalInjectionToken, contribution);

/**
 * Tab is what is remembered of each tab. The options not explained here go on unchanged to the
 * declaration of the tab kind.
 */
type SessionTabOptions<Tab> = {
  readonly tabHostKind: TabHostKind;
  readonly kind: TabKind<Tab>;
  readonly Title: ComponentType<TabProps>;
  readonly Component: ComponentType<TabProps>;
  /** What the tabs were opened with, by the ids of their sessions, which are those of the tabs. */
  readonly tabs: Injectable<() => Persisted<ObservableMap<string, Tab>>>;
  /** Ends what else belongs to a tab. */
  readonly close?: (di: Di2, sessionId: string) => MaybePromise<void>;
  /** What a tab is opened with afresh, where that differs. */
  readonly toReopened?: (tab: Tab) => Tab;
};

/** Declares tabs that hold a session each, which ends with its tab. */
export const getSessionTabInjectableBunch = <Tab extends object>({
  tabs,
  close,
  toReopened = (tab) => tab,
  ...tabKind
}: SessionTabOptions<Tab>) =>
  getTabKindInjectableBunch({
    ...tabKind,
    onTabCreate: {
      // Keeps the input under the tab id, which is also the session id. The map is awaited first,
      // as it comes from persisted state.
      instantiate:
        (di) =>
        () =>
        async ({ tabId, input }) => {
          const known = await di.inject(tabs)().promise();
          // Only tabs of kinds without an input are opened without one.
          runInAction(() => known.set(tabId, input as Tab));
        },
    },
    onTabClose: {
      consumptions: [destroyTerminalSessionInjectionToken],
      // The order matters: close runs while the session and the remembered input are still there,
      // so it can use both. Then the shell ends, and the entry goes last. If close rejects, the
      // steps after it don't run.
      instantiate:
        (di) =>
        () =>
        async ({ tabId }) => {
          await close?.(di, tabId);
          di.inject(destroyTerminalSessionInjectionToken)()(tabId);
          const known = await di.inject(tabs)().promise();
          runInAction(() => known.delete(tabId));
        },
    },
    reopening: {
      describe: {
        // Reads the remembered input, so it has to run before onTabClose has deleted the entry.
        // For a tab that isn't in the map it gives undefined.
        instantiate:
          (di) =>
          () =>
          async ({ tabId }) => {
            const known = await di.inject(tabs)().promise();
            const tab = known.get(tabId);

            // toReopened gets the remembered object itself, so it should return a changed copy and
            // leave that one alone. By default the tab is reopened with what it had.
            return tab && toReopened(tab);
          },
      },
    },
  });
