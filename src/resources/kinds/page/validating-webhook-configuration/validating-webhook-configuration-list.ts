/*
 * Defines the list of validating webhook configurations from their class, store and table kind,
 * and exports its table id and column token.
 */
import {
  ValidatingWebhookConfiguration,
  validatingWebhookConfigurationStoreInjectionToken,
} from "#kube/kinds/validating-webhook-configuration/validating-webhook-configuration.ts";
import { validatingWebhookConfigurationsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * One configuration can hold several webhooks, so the column shows their number and leaves the
 * webhooks themselves to the details.
 */
export const validatingWebhookConfigurationBunch = getKindList({
  id: validatingWebhookConfigurationsTableKind,
  kindClass: ValidatingWebhookConfiguration,
  storeInjectionToken: validatingWebhookConfigurationStoreInjectionToken,
  columns: [["Webhooks", 100, (configuration) => configuration.getWebhooks().length]],
});

/**
 * Equal to the table kind given as id above.
 */
export const validatingWebhookConfigurationTableId = validatingWebhookConfigurationBunch.kind;
export const validatingWebhookConfigurationColumnInjectionToken =
  validatingWebhookConfigurationBunch.contributables.columnInjectionToken;
