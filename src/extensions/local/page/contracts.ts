import { make } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";

// What all say and count in the same words who let users make, clone or install extensions here

export const notInSafeMode =
  "Ostrel is running in safe mode, which leaves out all extensions. Restart it to install one.";
export const noLocalExtensions = "Your organization does not allow local extensions.";
export const noPublishing = "Your organization does not allow publishing extensions.";

/** Counts what is done with local extensions, under one name. */
export const tellOfLocalExtensionsInjectable = make("tell-of-local-extensions", (di) => {
  const tell = di.inject(tellTelemetryInjectionToken);

  return (
    action: string,
    userInteraction: boolean,
    params: Readonly<Record<string, unknown>>,
  ): void => tell({ name: "local-extensions", action, userInteraction, params });
});
