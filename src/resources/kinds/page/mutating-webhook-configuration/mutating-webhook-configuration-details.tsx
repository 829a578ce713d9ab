/*
 * Declares the details of a mutating webhook configuration, made up of just the shared section
 * that shows webhooks.
 */
import { MutatingWebhookConfiguration } from "#kube/kinds/mutating-webhook-configuration/mutating-webhook-configuration.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { webhooksSection } from "#resources/details/webhooks/page/webhooks-section.tsx";

export const mutatingWebhookConfigurationDetailsInjectable = getKindDetails(
  MutatingWebhookConfiguration,
  {
    sections: [webhooksSection],
  },
);
