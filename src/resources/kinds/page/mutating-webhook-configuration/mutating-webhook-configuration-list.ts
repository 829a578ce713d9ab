/*
 * Declares the list of mutating webhook configurations from their table kind, class and store. Its
 * one column of its own shows how many webhooks a configuration has, not which ones. The table id
 * and column token are taken from the finished bunch.
 */
import {
  MutatingWebhookConfiguration,
  mutatingWebhookConfigurationStoreInjectionToken,
} from "#kube/kinds/mutating-webhook-configuration/mutating-webhook-configuration.ts";
import { mutatingWebhookConfigurationsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const mutatingWebhookConfigurationBunch = getKindList({
  id: mutatingWebhookConfigurationsTableKind,
  kindClass: MutatingWebhookConfiguration,
  storeInjectionToken: mutatingWebhookConfigurationStoreInjectionToken,
  columns: [["Webhooks", 100, (configuration) => configuration.getWebhooks().length]],
});

export const mutatingWebhookConfigurationTableId = mutatingWebhookConfigurationBunch.kind;
export const mutatingWebhookConfigurationColumnInjectionToken =
  mutatingWebhookConfigurationBunch.contributables.columnInjectionToken;
