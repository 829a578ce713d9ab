export * from "#settings/themes/contracts.ts";
