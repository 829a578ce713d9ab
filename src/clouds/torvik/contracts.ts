import type { ObservableMap } from "mobx";
import { getNavigatorItemKind, type NavigatorItem } from "#catalog/navigator-items/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import type { Persisted } from "#storage/persisted-state/contracts.ts";

// Clusters of the Torvik engine, which knows its users by their names and passwords

export const torvikCloud = "torvik";
export const torvikRootKind = "TorvikRoot";

/** Stands in the place of the clusters of a user who has none. */
export const torvikAddClusterPlaceholderKind = "TorvikAddClusterPlaceholder";

export const torvikNavigatorItemKind = getNavigatorItemKind<NavigatorItem, []>()("torvik");

/** The certificate that a server has shown to prove who it is. */
export type TorvikCertificateInfo = {
  readonly subject: string;
  readonly issuer: string;
  readonly validFrom: string;
  readonly validTo: string;
  /** SHA-256, in 64 digits. */
  readonly fingerprint: string;
  readonly pemEncoded: string;
};

/** A certificate that the user has approved, though the system doesn't trust it. It is good for its port alone. */
export type AcceptedFingerprint = { readonly port: number; readonly fingerprint: string };

export type TorvikAuthentication = {
  readonly clusterUrl: string;
  readonly username: string;
  readonly password: string;
  readonly acceptedFingerprints: readonly AcceptedFingerprint[];
};

export type TorvikAnswer = { readonly success: boolean; readonly error?: string | undefined };

/** The certificate that the user is to approve, if there is one. The port says which server has shown it. */
export type TorvikApproval = {
  readonly requiresCertificateApproval?: boolean;
  readonly certificateInfo?: TorvikCertificateInfo & { readonly port: number };
};

export const authenticateTorvikClusterChannel = getRequestChannel<
  TorvikAuthentication,
  TorvikAnswer & TorvikApproval
>("authenticate-torvik-cluster");

export const reAuthenticateTorvikClusterChannel = getRequestChannel<
  { readonly clusterId: string; readonly username: string; readonly password: string },
  TorvikAnswer
>("re-authenticate-torvik-cluster-channel");

export const removeTorvikClusterChannel = getRequestChannel<
  { readonly clusterId: string },
  TorvikAnswer
>("remove-torvik-cluster");

export type TorvikCluster = {
  readonly clusterId: string;
  /** Of the engine. */
  readonly authUrl: string;
  readonly clusterHost: string;
  readonly username: string;
  readonly kubeconfigPath: string;
  /** PEM texts, for servers whose certificates the system doesn't trust. */
  readonly caCertificate?: string | undefined;
  readonly k8sCaCertificate?: string | undefined;
};

/** The user's clusters, by their ids. */
export const torvikClustersPersistedInjectionToken = getServiceInjectionToken<
  Persisted<ObservableMap<string, TorvikCluster>>
>("torvik-clusters-persisted");

export const nameOfTorvikCluster = ({ clusterHost, username }: TorvikCluster): string =>
  `${clusterHost} (${username})`;
