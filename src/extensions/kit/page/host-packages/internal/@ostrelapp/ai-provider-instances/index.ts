export * from "#assistant/providers/page/feature.ts";
