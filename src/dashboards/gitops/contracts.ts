// The pages of a cluster that are no lists of kinds

export const fluxDashboardPath = "/flux";
export const argoDashboardPath = "/argocd";
export const argoRepositoriesPath = "/argocd/repositories";
export const argoClustersPath = "/argocd/clusters";
