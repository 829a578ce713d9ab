export * from "#core/notifications/contracts.ts";
