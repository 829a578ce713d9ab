export {
  cohesaNavigatorItemKind,
  ostrelSpaceNavigatorItemKind,
} from "#spaces/catalog/contracts.ts";
