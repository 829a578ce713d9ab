import type { ComponentType } from "react";
import type { ScopeIds } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  getInjectionToken2,
  getServiceInjectionToken,
  getTypedSpecifier,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import { getTokenOfKind, getTokenOfKinds, toKindName } from "#core/container/scoped-kinds.ts";

// A details panel shows more about one thing beside the tab that the thing is in. Each tab has one at most.

/** A kind of panel. For the compiler it is also about what its panels are opened with. */
export type DetailsPanelKind<Params = unknown> = TypedSpecifier<Params, string>;

/** `export const backupPanelKind = getDetailsPanelKind<{ backupId: string }>()("backup")` */
export const getDetailsPanelKind =
  <Params = void>() =>
  (kind: string): DetailsPanelKind<Params> =>
    getTypedSpecifier<Params>()(toKindName("details panel", kind));

export type DetailsPanelPartProps<Params> = { readonly params: Params; readonly tabId: string };

export type DetailsPanelPresentation<Params = never> = {
  readonly Title: ComponentType<DetailsPanelPartProps<Params>>;
  readonly Content: ComponentType<DetailsPanelPartProps<Params>>;
  /** Stands beside the title. */
  readonly Toolbar: ComponentType<DetailsPanelPartProps<Params>>;
};

export const detailsPanelPresentationInjectionToken = getTokenOfKinds<
  () => DetailsPanelPresentation
>("details-panel-presentation", "zero-or-one");

/**
 * Opens a panel beside the tab in front, from within the scope that has declared its kind:
 *
 *     di.inject(openDetailsPanelInjectionToken.for(backupPanelKind).for(di.scopeIds))()({ backupId });
 */
export const openDetailsPanelInjectionToken = getInjectionToken2<
  () => (params: never) => Promise<void>
>({ id: "open-details-panel", cardinality: "zero-or-many" })(
  <Params>(kind: DetailsPanelKind<Params>) =>
    getTokenOfKind<() => (params: Params) => Promise<void>>("open-details-panel", kind),
);

/** The content of a panel. */
export type PresentedDetailsPanel = {
  readonly kind: string;
  readonly scopeIds: ScopeIds;
  readonly params: unknown;
};

/** Shows a panel beside the tab in front. It takes the place of the one that is there. */
export const presentDetailsPanelInjectionToken =
  getServiceInjectionToken<(panel: PresentedDetailsPanel) => Promise<void>>(
    "present-details-panel",
  );

/** Closes the panel beside the tab in front. */
export const closeDetailsPanelInjectionToken =
  getServiceInjectionToken<() => Promise<void>>("close-details-panel");

/** The panels of all tabs, for who knows in which tab to show one. */
export type DetailsPanels = {
  /** Read reactively. */
  readonly get: (tabId: string) => PresentedDetailsPanel | undefined;
  /** Nothing closes the panel. Resolves once all have been told that want to know. */
  readonly set: (tabId: string, panel: PresentedDetailsPanel | undefined) => Promise<void>;
};

export const detailsPanelsInjectionToken =
  getServiceInjectionToken<DetailsPanels>("details-panels");

/** Told of each panel that opens, closes or shows something else. */
export const onDetailsPanelChangeInjectionToken = getInjectionToken2<
  () => (change: {
    readonly tabId: string;
    readonly before: PresentedDetailsPanel | undefined;
    readonly now: PresentedDetailsPanel | undefined;
  }) => unknown
>({ id: "on-details-panel-change", cardinality: "zero-or-many" })();

/** Where the panel of a tab appears. */
export const DetailsPanelArea = getInjectionTokenComponent2<{ readonly tabId: string }>({
  id: "details-panel-area",
})();

/** Declares a kind of panel. */
export const getDetailsPanelKindInjectableBunch = <Params>({
  kind,
  ...presentation
}: DetailsPanelPresentation<Params> & { readonly kind: DetailsPanelKind<Params> }) => {
  const name: string = kind;

  return getInjectableBunch({
    presentation: getInjectable2({
      id: `details-panel-presentation-${name}`,
      injectionToken: ({ scopeIds }) =>
        detailsPanelPresentationInjectionToken.for(name).for(scopeIds),
      instantiate: () => () => presentation as DetailsPanelPresentation,
    }),
    openDetailsPanel: getInjectable2({
      id: `open-details-panel-${name}`,
      injectionToken: ({ scopeIds }) =>
        openDetailsPanelInjectionToken.for<Params>(kind).for(scopeIds),
      consumptions: [presentDetailsPanelInjectionToken],
      instantiate: (di) => {
        const { scopeIds } = di;

        return () => (params: Params) =>
          di.inject(presentDetailsPanelInjectionToken)()({ kind: name, scopeIds, params });
      },
    }),
  });
};
