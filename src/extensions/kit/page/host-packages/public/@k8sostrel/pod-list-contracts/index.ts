export { podsTableKind } from "#resources/kinds/page/pod/pod-list.tsx";
