export * from "#core/utilities/functions/pipeline.ts";
