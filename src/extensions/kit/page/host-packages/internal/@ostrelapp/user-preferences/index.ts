export * from "#settings/user-preferences/contracts.ts";
