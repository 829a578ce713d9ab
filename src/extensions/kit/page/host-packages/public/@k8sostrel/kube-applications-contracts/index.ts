export { applicationsTableKind } from "#resources/kinds/table-kinds.ts";
