export { nodesTableKind } from "#resources/kinds/page/node/node.tsx";
