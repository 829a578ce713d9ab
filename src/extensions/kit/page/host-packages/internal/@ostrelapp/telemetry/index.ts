export * from "#core/telemetry/contracts.ts";
