import type { ComponentType } from "react";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";
import type { ConnectorParam } from "#ui/components/connector-tables/integration-connector-bunch.ts";
import type { AnyTableKind } from "#ui/components/table/contracts.ts";

// What the application can be connected with: a page of the preferences with an item for each

export type IntegrationPreferencesSection = {
  readonly id: string;
  readonly label: string;
  readonly description?: string;
  readonly orderNumber: number;
};

/** A section is shown while it has items. */
export const integrationPreferencesSectionInjectionToken = getInjectionToken2<
  () => IntegrationPreferencesSection
>({ id: "integration-preferences-section", cardinality: "zero-or-many" })();

export const kubernetesEnvironmentsSectionId = "kubernetes-environments";
export const aiIntegrationsSectionId = "ai-integrations";

export type IntegrationPreferencesItem = {
  readonly id: string;
  /** The id of its section. */
  readonly parentId: string;
  readonly orderNumber: number;
  readonly isEnabled?: MaybeReactive<boolean>;
  /** An `IntegrationItemLayout`, as a rule. */
  readonly Component: ComponentType<ConnectorParam>;
};

export const integrationPreferencesItemInjectionToken = getInjectionToken2<
  () => IntegrationPreferencesItem
>({ id: "integration-preferences-item", cardinality: "zero-or-many" })();

/** The table that is unfolded where the user is led to a section, whose id specialises the token. */
export const integrationPreferencesSectionTableIdToExpandInjectionToken = getInjectionToken2<
  () => AnyTableKind
>({ id: "integration-preferences-section-table-id-to-expand", cardinality: "zero-or-many" })(
  (sectionId: string) =>
    getInjectionToken2<() => AnyTableKind>({
      id: `integration-preferences-section-table-id-to-expand-${sectionId}`,
      speciality: sectionId,
      cardinality: "zero-or-many",
    })(),
);
