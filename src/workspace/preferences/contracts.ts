import type { IObservableValue } from "mobx";
import type { ComponentType } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import {
  getNavigationTargetKind,
  navigateToInjectionToken,
} from "#workspace/navigation/contracts.ts";

// The preferences are pages of blocks. A page and its blocks come from any feature, and are there while it is:
//
//     export const costsPreferencePage = getPreferencePageInjectableBunch({
//       id: "costs",
//       Label: () => "Costs",
//       orderNumber: 70,
//       blocks: [{ id: "currency", orderNumber: 10, Component: Currency }],
//     });

/** A heading in the list of pages. Without a label its pages follow those before. */
export type PreferenceNavigationGroup = {
  readonly id: string;
  readonly orderNumber: number;
  readonly label?: string;
};

export const preferenceNavigationGroupInjectionToken = getInjectionToken2<
  () => PreferenceNavigationGroup
>({ id: "preference-navigation-group", cardinality: "zero-or-many" })();

export const generalPreferenceNavigationGroupId = "general";
export const extensionsPreferenceNavigationGroupId = "extensions";

/** What a page is called, in the list and above its blocks. */
type Naming = { readonly label: string } | { readonly Label: ComponentType };

export type PreferenceNavigationItem = Naming & {
  readonly id: string;
  readonly groupId: string;
  /** Names the page to whoever opens it. */
  readonly pathId: string;
  /** The page shows the blocks of this kind. */
  readonly kind: string;
  readonly orderNumber?: number;
  readonly isVisible?: boolean;
};

export const preferenceNavigationItemInjectionToken = getInjectionToken2<
  () => PreferenceNavigationItem
>({ id: "preference-navigation-item", cardinality: "zero-or-many" })();

export type PreferencePageBlock = {
  readonly id: string;
  readonly orderNumber?: number;
  readonly Component: ComponentType;
  /** For what gives somebody a right, or is run later: no AI tool that drives the window may change it. */
  readonly isForUserAlone?: boolean;
};

/** Specialised by the kind of the page, which may be one of another feature. */
export const preferencePageItemInjectionToken = getInjectionToken2<() => PreferencePageBlock>({
  id: "preference-page-item",
  cardinality: "zero-or-many",
})((kind: string) =>
  getInjectionToken2<() => PreferencePageBlock>({
    id: `preference-page-item-${kind}`,
    speciality: kind,
    cardinality: "zero-or-many",
  })(),
);

export const applicationPreferencePageItemToken = preferencePageItemInjectionToken.for("app");
export const proxyPreferencePageItemToken = preferencePageItemInjectionToken.for("proxy");
export const editorPreferencePageItemToken = preferencePageItemInjectionToken.for("editor");
export const terminalPreferencePageItemToken = preferencePageItemInjectionToken.for("terminal");
export const telemetryPreferencePageItemToken = preferencePageItemInjectionToken.for("telemetry");
export const integrationsPreferencePageItemToken =
  preferencePageItemInjectionToken.for("integrations");

export const extensionsPreferencePageKind = "extensions-preferences";
export const extensionsPreferencePageItemToken = preferencePageItemInjectionToken.for(
  extensionsPreferencePageKind,
);

/** Declares a page that gets its blocks one by one, by `getPreferencePageItemInjectable`. */
export const getPreferenceTabInjectable = (
  id: string,
  item: Pick<PreferenceNavigationItem, "id" | "kind" | "orderNumber"> & { readonly label: string },
) =>
  getInjectable({
    id,
    injectionToken: preferenceNavigationItemInjectionToken,
    instantiate: () => ({
      ...item,
      groupId: generalPreferenceNavigationGroupId,
      pathId: item.kind,
    }),
  });

/** Adds a block to a page of another feature. */
export const getPreferencePageItemInjectable = (
  id: string,
  page: typeof applicationPreferencePageItemToken,
  block: PreferencePageBlock,
) => getInjectable({ id, injectionToken: page, instantiate: () => block });

type Page = {
  /** Also names the page to whoever opens it. */
  readonly id: string;
  /** Among the pages of its group, of which the application's own are 10 apart. */
  readonly orderNumber?: number;
  readonly groupId?: string;
  readonly blocks: readonly PreferencePageBlock[];
};

export const buildPreferencePageInjectableBunch = ({
  id,
  naming,
  orderNumber,
  groupId = generalPreferenceNavigationGroupId,
  blocks,
}: Page & { readonly naming: Naming }) =>
  getInjectableBunch({
    navigationItem: getInjectable({
      id: `preference-page-${id}`,
      injectionToken: preferenceNavigationItemInjectionToken,
      instantiate: () => ({
        id: `${id}-preference-page`,
        pathId: id,
        kind: id,
        ...naming,
        groupId,
        ...(orderNumber !== undefined && { orderNumber }),
      }),
    }),
    blocks: getInjectableBunch(
      blocks.map((block) =>
        getInjectable({
          id: `preference-page-${id}-${block.id}`,
          injectionToken: preferencePageItemInjectionToken.for(id),
          instantiate: () => block,
        }),
      ),
    ),
  });

/** Declares a whole page of the preferences. */
export const getPreferencePageInjectableBunch = ({
  Label,
  ...page
}: Page & { readonly Label: ComponentType }) =>
  buildPreferencePageInjectableBunch({ ...page, naming: { Label } });

/** Declares the page of an extension, which is named as its package. */
export const getExtensionPreferencePageInjectableBunch = ({
  packageJson: { name },
  orderNumber = 100,
  blocks,
}: Pick<Page, "orderNumber" | "blocks"> & { readonly packageJson: { readonly name: string } }) =>
  buildPreferencePageInjectableBunch({
    id: name,
    naming: { label: name },
    groupId: extensionsPreferenceNavigationGroupId,
    orderNumber,
    blocks,
  });

// Opening them

/** The type of the tab, as the main view knows it. */
export const preferencesTabType = "preferences";

/** `di.inject(showPreferencesInjectionToken)("integrations", "ai-integrations")` */
export const showPreferencesInjectionToken =
  getServiceInjectionToken<(pathId?: string, sectionId?: string) => Promise<void>>(
    "show-preferences",
  );

export const showPreferencesTabInjectionToken =
  getServiceInjectionToken<(pathId: string) => Promise<void>>("show-preferences-tab");

export const preferencesNavigationTargetKind = getNavigationTargetKind<{
  readonly pageId?: string;
  readonly sectionId?: string;
}>()("preferences");

export const navigateToPreferencesInjectionToken = navigateToInjectionToken.for(
  preferencesNavigationTargetKind,
);

/** The section that is to be brought into view. Whoever does so empties it. */
export const pendingSectionIdInjectionToken =
  getServiceInjectionToken<IObservableValue<string | undefined>>("pending-section-id");
