export * from "#core/container/components/use-inject.ts";
export * from "#core/container/components/use-sync-inject.ts";
