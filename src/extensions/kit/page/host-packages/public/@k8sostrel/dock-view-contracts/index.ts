export { dockTabHostKind, dockTabMenuKind } from "#workspace/dock/contracts.ts";
