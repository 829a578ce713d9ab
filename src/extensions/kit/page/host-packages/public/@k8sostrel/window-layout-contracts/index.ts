export * from "#shell/sub-windows/layouts/contracts.ts";
