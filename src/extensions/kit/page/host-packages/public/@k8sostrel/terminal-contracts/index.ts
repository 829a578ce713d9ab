export * from "#terminal/general-terminals/contracts.ts";
export * from "#terminal/general-terminals/declaring/contracts.ts";
