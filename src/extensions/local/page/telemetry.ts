import { make } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";

/** Counts what is done with local extensions, under one name. */
export const tellOfLocalExtensionsInjectable = make("tell-of-local-extensions", (di) => {
  const tell = di.inject(tellTelemetryInjectionToken);

  return (
    action: string,
    userInteraction: boolean,
    params: Readonly<Record<string, unknown>>,
  ): void => tell({ name: "local-extensions", action, userInteraction, params });
});
