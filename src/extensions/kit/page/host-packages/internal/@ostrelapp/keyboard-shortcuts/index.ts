export * from "#ui/components/shortcuts/contracts.ts";
