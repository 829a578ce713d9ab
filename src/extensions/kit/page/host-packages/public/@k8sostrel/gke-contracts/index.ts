export { gkeNavigatorItemKind, gkeProjectNavigatorItemKind } from "#clouds/google/contracts.ts";
