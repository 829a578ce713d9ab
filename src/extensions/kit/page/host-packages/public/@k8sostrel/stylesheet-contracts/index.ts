export * from "#core/stylesheets/contracts.ts";
