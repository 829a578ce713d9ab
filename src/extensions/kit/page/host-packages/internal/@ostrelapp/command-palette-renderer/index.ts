export * from "#catalog/command-palette/contracts.ts";
