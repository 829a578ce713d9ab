export { applicationWindowOnly, subWindowOnly } from "#core/container/window-only.ts";
export * from "#shell/sub-windows/kinds/contracts.ts";
export * from "#shell/sub-windows/kinds/declaring/contracts.ts";
