export * from "#account/contracts.ts";
export * from "#account/sign-in/contracts.ts";
