/*
 * Declares two sections and works out reactively which sections and items are shown, and in what
 * order. Contributions are gathered by their tokens, then filtered and sorted in computed values.
 * The list of sections asks for the items of each, so a section comes and goes with its items. One
 * action changes state: it folds all tables, then unfolds that of a given section.
 */
import { computed, runInAction } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { isEnabled, matchesParentId } from "#core/utilities/contributions/contributions.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import {
  collapseAllIntegrationItemsInjectionToken,
  expandIntegrationItemInjectionToken,
} from "#ui/components/connector-tables/expanded-tables.ts";
import {
  aiIntegrationsSectionId,
  integrationPreferencesItemInjectionToken,
  integrationPreferencesSectionInjectionToken,
  integrationPreferencesSectionTableIdToExpandInjectionToken,
  kubernetesEnvironmentsSectionId,
} from "../contracts.ts";

export const sectionInjectables = getInjectableBunch({
  kubernetesEnvironments: getInjectable({
    id: "kubernetes-environments-section",
    injectionToken: integrationPreferencesSectionInjectionToken,
    instantiate: () => ({
      id: kubernetesEnvironmentsSectionId,
      label: "Kubernetes Environments",
      orderNumber: 10,
    }),
  }),
  aiIntegrations: getInjectable({
    id: "ai-integrations-section",
    injectionToken: integrationPreferencesSectionInjectionToken,
    instantiate: () => ({
      id: aiIntegrationsSectionId,
      label: "AI & Intelligence Integrations",
      orderNumber: 20,
    }),
  }),
});

/**
 * Keyed by the section's id, so that the list of sections and the section's component share one
 * computed value.
 */
export const itemsForSectionInjectable = getInjectable({
  id: "items-for-section",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, sectionId) => {
    const items = di.inject(computedInjectManyInjectionToken)(
      integrationPreferencesItemInjectionToken,
    );

    // The filters run inside the computed value, so whatever they read reactively is tracked.
    return computed(() =>
      orderByOrderNumber(items.get().filter(matchesParentId(sectionId)).filter(isEnabled)),
    );
  },
});

/** The sections that have something to show. */
export const integrationPreferencesSectionsInjectable = make(
  "integration-preferences-sections",
  (di) => {
    const sections = di.inject(computedInjectManyInjectionToken)(
      integrationPreferencesSectionInjectionToken,
    );

    // With sections of order 10 and 20 where only the second has items, the result is the second
    // alone.
    return computed(() =>
      orderByOrderNumber(sections.get()).filter(
        ({ id }) => di.inject(itemsForSectionInjectable, id).get().length > 0,
      ),
    );
  },
);

export const expandOnlySectionTableInjectable = make(
  "expand-only-section-table",
  (di) => (sectionId: string) =>
    runInAction(() => {
      // This must come first, as it would otherwise fold the table that is unfolded below. Within
      // one action, observers see only the end state.
      di.inject(collapseAllIntegrationItemsInjectionToken)();

      // If several tables are declared for the section, only the first is unfolded. If there is
      // none, all stay folded.
      const [tableId] = di.injectMany(
        integrationPreferencesSectionTableIdToExpandInjectionToken.for(sectionId),
      );

      if (tableId) {
        di.inject(expandIntegrationItemInjectionToken, tableId)();
      }
    }),
);
