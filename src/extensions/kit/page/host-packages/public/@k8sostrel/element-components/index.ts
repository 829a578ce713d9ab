export * from "#ui/elements/elements.ts";
