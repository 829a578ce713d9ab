export * from "#resources/admission-policies/contracts.ts";
