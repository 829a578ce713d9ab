export { podsTableKind } from "#resources/kinds/table-kinds.ts";
