/*
 * Provides the note on where the figures come from and since when, registered for the id of the
 * Metrics Server source.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { metricsSourceInfoInjectionToken } from "#metrics/sources/contracts.ts";
import { Div } from "#ui/elements/elements.ts";
import { metricsServerSourceId } from "../contracts.ts";

const MetricsServerInfo = () => (
  <Div $font={{ size: "xs" }}>
    Measured by the Kubernetes Metrics Server since Ostrel first asked
  </Div>
);

export const metricsServerInfo = getInjectable({
  id: "metrics-server-info",
  injectionToken: metricsSourceInfoInjectionToken.for(metricsServerSourceId),
  // Hands out the component itself, not a rendered element.
  instantiate: () => MetricsServerInfo,
});
