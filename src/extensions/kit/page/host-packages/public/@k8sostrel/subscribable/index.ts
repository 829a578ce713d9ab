export * from "#core/subscribables/contracts.ts";
