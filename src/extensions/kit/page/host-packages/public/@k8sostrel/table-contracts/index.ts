export * from "#ui/components/table/contracts.ts";
