import { getInjectable } from "#core/container/injectable.ts";
import { metricsSourceInfoInjectionToken } from "#metrics/sources/contracts.ts";
import { Div } from "#ui/elements/elements.ts";
import { metricsServerSourceId } from "../contracts.ts";

const MetricsServerInfo = () => (
  <Div $font={{ size: "xs" }}>
    Displaying what the Kubernetes Metrics Server has measured since Ostrel first asked it
  </Div>
);

export const metricsServerInfo = getInjectable({
  id: "metrics-server-info",
  injectionToken: metricsSourceInfoInjectionToken.for(metricsServerSourceId),
  instantiate: () => MetricsServerInfo,
});
