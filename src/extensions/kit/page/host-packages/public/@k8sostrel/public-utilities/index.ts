export { getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
export * from "#core/utilities/page/stop-propagation.ts";
export * from "#core/utilities/page/triggers.ts";
export * from "#core/utilities/shells/shell-quoting.ts";
export * from "#core/utilities/texts/css-names.ts";
export * from "#core/utilities/values/defined.ts";
export * from "#core/utilities/values/types.ts";
