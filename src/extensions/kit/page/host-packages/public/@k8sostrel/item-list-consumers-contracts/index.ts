export { nodesTableKind } from "#resources/kinds/table-kinds.ts";
