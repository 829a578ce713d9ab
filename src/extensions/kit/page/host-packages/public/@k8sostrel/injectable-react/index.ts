export * from "#core/container/components/injectable-component.tsx";
export * from "#core/container/components/injection-token-component.tsx";
export * from "#core/container/components/with-injectables.tsx";
export * from "#core/container/components/with-placeholder.tsx";
