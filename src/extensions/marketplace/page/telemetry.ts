/*
 * Sends marketplace events to telemetry under one shared event name, so that callers give just the
 * action, whether the user caused it, and the parameters.
 */
import { make } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";

/** Counts what happens in the marketplace, under one name. */
export const tellOfMarketplaceInjectable = make("tell-of-marketplace", (di) => {
  const tell = di.inject(tellTelemetryInjectionToken);

  return (
    action: string,
    userInteraction: boolean,
    params: Readonly<Record<string, unknown>>,
  ): void => tell({ name: "public-extensions", action, userInteraction, params });
});
