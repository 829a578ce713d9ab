export * from "#settings/themes/page/contracts.ts";
