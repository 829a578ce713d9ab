import type { ApplicationDestination, ApplicationSource } from "#kube/kinds/argo/argo-cd.ts";

/** "https://git.example.com/shop deploy @ main" */
export const formatSource = ({
  repoURL,
  path,
  chart,
  targetRevision = "HEAD",
}: ApplicationSource) =>
  `${[repoURL, chart ?? path].filter(Boolean).join(" ")} @ ${targetRevision}`;

/** Whether that is the cluster that Argo CD runs in. */
export const isOwnCluster = ({ name, server }: ApplicationDestination = {}): boolean =>
  name === "in-cluster" || server === "https://kubernetes.default.svc";

/** "in-cluster/shop" */
export const formatDestination = (destination: ApplicationDestination = {}): string =>
  [
    isOwnCluster(destination) ? "in-cluster" : (destination.name ?? destination.server),
    destination.namespace,
  ]
    .filter(Boolean)
    .join("/");
