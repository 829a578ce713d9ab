export * from "#core/subscribables/page/contracts.ts";
