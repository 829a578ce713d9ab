/*
 * Defines the list and the details panel of validating webhook configurations from one kind bunch.
 * The list counts the webhooks of each configuration, and the panel shows them through a shared
 * section.
 */
import { validatingWebhookConfigurationKindBunch } from "#kube/kinds/validating-webhook-configuration/validating-webhook-configuration.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { webhooksSection } from "#resources/details/webhooks/page/webhooks-section.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * The count is returned as a number and not as text.
 */
export const validatingWebhookConfigurationBunch = getKindList(
  validatingWebhookConfigurationKindBunch,
  {
    columns: [["Webhooks", 100, (configuration) => configuration.getWebhooks().length]],
  },
);

/**
 * The kind is taken twice, so the table id and the table kind cannot drift apart.
 */
export const {
  kind: validatingWebhookConfigurationTableId,
  kind: validatingWebhookConfigurationsTableKind,
  columnInjectionToken: validatingWebhookConfigurationColumnInjectionToken,
  showTabBunch: showValidatingWebhookConfigurationsTabBunch,
  showTabInjectionToken: showValidatingWebhookConfigurationsTabInjectionToken,
  navigationTargetKind: validatingWebhookConfigurationsNavigationTargetKind,
  navigateToInjectionToken: navigateToValidatingWebhookConfigurationsInjectionToken,
} = validatingWebhookConfigurationBunch;

/**
 * Built from the same kind bunch as the list, so both stay tied to one kind.
 */
export const validatingWebhookConfigurationDetailsInjectable = getKindDetails(
  validatingWebhookConfigurationKindBunch,
  {
    sections: [webhooksSection],
  },
);
