export { dockNewTabMenuKind, dockTabHostKind, dockTabMenuKind } from "#workspace/dock/contracts.ts";
