/** Under which the pages of Argo tell what users do with them. */
export const argoTelemetryName = "argo-dashboard";
