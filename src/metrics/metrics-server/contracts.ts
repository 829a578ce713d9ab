/**
 * Links the source to the info component registered for it.
 */
export const metricsServerSourceId = "metrics-server";
