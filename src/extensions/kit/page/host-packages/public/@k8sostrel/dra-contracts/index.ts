export {
  deviceClassesTableKind,
  resourceClaimsTableKind,
  resourceClaimTemplatesTableKind,
  resourceSlicesTableKind,
} from "#resources/dynamic-resources/page/lists.ts";
