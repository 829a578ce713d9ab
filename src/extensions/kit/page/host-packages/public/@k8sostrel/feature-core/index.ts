export * from "#core/container/features/feature.ts";
export * from "#core/container/features/register-feature.ts";
