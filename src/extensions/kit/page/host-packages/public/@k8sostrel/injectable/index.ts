export * from "#core/container/alias.ts";
export * from "#core/container/bunch.ts";
export * from "#core/container/container.ts";
export * from "#core/container/di.ts";
export * from "#core/container/extension-tokens.ts";
export * from "#core/container/injectable.ts";
export * from "#core/container/injection-token.ts";
export * from "#core/container/instantiable.ts";
