/** Under which the dashboard of Flux tells what users do with it. */
export const fluxTelemetryName = "flux-dashboard";
