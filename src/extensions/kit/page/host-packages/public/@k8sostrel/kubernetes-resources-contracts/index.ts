export * from "#resources/tabs/navigation/contracts.ts";
