export * from "#core/utilities/reactive/loadable.ts";
