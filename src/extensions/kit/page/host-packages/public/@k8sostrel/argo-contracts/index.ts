export {
  type ArgoActivityEventRow,
  type ArgoNeedsAttentionRow,
  argoNeedsAttentionTableKind,
  argoRecentActivityTableKind,
} from "#dashboards/gitops/contracts.ts";
