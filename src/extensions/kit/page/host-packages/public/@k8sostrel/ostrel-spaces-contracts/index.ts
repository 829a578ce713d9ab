export {
  cohesaNavigatorItemKind,
  ostrelSpaceNavigatorItemKind,
} from "#spaces/catalog/contracts.ts";
export { invitationMenuKind } from "#spaces/space-view/contracts.ts";
