export { deploymentsTableKind } from "#resources/kinds/table-kinds.ts";
