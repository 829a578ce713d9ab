/*
 * Declares the list and the details of mutating webhook configurations from one kind bunch. The
 * list shows only the number of webhooks; the details show the webhooks themselves through a
 * shared section.
 */
import { mutatingWebhookConfigurationKindBunch } from "#kube/kinds/mutating-webhook-configuration/mutating-webhook-configuration.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { webhooksSection } from "#resources/details/webhooks/page/webhooks-section.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const mutatingWebhookConfigurationBunch = getKindList(
  mutatingWebhookConfigurationKindBunch,
  {
    columns: [["Webhooks", 100, (configuration) => configuration.getWebhooks().length]],
  },
);

/**
 * Both the table id and the table kind are the kind of the list bunch, so code that uses either
 * name refers to the same table.
 */
export const {
  kind: mutatingWebhookConfigurationTableId,
  kind: mutatingWebhookConfigurationsTableKind,
  columnInjectionToken: mutatingWebhookConfigurationColumnInjectionToken,
  showTabBunch: showMutatingWebhookConfigurationsTabBunch,
  showTabInjectionToken: showMutatingWebhookConfigurationsTabInjectionToken,
  navigationTargetKind: mutatingWebhookConfigurationsNavigationTargetKind,
  navigateToInjectionToken: navigateToMutatingWebhookConfigurationsInjectionToken,
} = mutatingWebhookConfigurationBunch;

export const mutatingWebhookConfigurationDetailsInjectable = getKindDetails(
  mutatingWebhookConfigurationKindBunch,
  {
    sections: [webhooksSection],
  },
);
