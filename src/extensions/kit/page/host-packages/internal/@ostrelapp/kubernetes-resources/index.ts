export * from "#resources/tabs/contracts.ts";
export * from "#resources/tabs/navigation/contracts.ts";
