export { torvikNavigatorItemKind } from "#clouds/torvik/contracts.ts";
