export * from "#ui/components/drop-down-menu/contracts.ts";
