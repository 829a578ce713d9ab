export * from "#core/utilities/contributions/composite.ts";
export * from "#core/utilities/contributions/composite-factory.ts";
