import { computed } from "mobx";
import { make } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { isTelemetryEnabledReactiveInjectionToken } from "#core/telemetry/contracts.ts";

/** Whether users are asked for feedback. It goes the way of telemetry, so only where it would arrive. */
export const sendFeedbackIsOfferedInjectable = make("send-feedback-is-offered", (di) => {
  const isTelemetryEnabled = di.inject(isTelemetryEnabledReactiveInjectionToken);
  const writeKey = di.inject(buildSettingInjectionToken, "OSTREL_ANALYTICS_WRITE_KEY");

  return computed(() => Boolean(writeKey) && isTelemetryEnabled.get());
});
