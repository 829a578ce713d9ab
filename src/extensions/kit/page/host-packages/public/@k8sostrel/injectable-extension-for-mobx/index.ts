export * from "#core/container/reactive/computed-inject-many.ts";
export * from "#core/container/reactive/computed-inject-many-settled.ts";
export * from "#core/container/reactive/computed-inject-maybe.ts";
export * from "#core/container/reactive/register-mobx.ts";
