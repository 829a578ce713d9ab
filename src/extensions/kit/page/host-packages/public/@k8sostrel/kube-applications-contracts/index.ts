export { applicationsTableKind } from "#resources/kinds/page/application/application-list.tsx";
