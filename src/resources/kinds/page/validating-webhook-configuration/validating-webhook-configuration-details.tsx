/*
 * Gives validating webhook configurations a details panel whose one addition is the shared section
 * on webhooks.
 */
import { ValidatingWebhookConfiguration } from "#kube/kinds/validating-webhook-configuration/validating-webhook-configuration.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { webhooksSection } from "#resources/details/webhooks/page/webhooks-section.tsx";

/**
 * No rows are passed, so what this kind adds sits in the section alone.
 */
export const validatingWebhookConfigurationDetailsInjectable = getKindDetails(
  ValidatingWebhookConfiguration,
  {
    sections: [webhooksSection],
  },
);
