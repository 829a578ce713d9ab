export { deploymentsTableKind } from "#resources/kinds/page/deployment/deployment-list.tsx";
