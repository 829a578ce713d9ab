import { sha256 } from "@noble/hashes/sha2.js";
import { bytesToHex, utf8ToBytes } from "@noble/hashes/utils.js";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getMessageChannelToMain, getRequestChannel } from "#core/messaging/contracts.ts";
import { clusterEntityKind } from "#kube/clusters/entities/contracts.ts";

// Links to views of clusters, which open in the application of whoever has the same cluster

/** How a link names its cluster: by the address of its API server, or by its id in a space. */
const connectionTypes = ["direct", "cohesa"] as const;
export type ConnectionType = (typeof connectionTypes)[number];

/** The places that a link can lead into: the application itself, or the cluster. */
export const frames = ["root", "cluster"] as const;
export type Frame = (typeof frames)[number];

export const isValidConnectionType = (type: unknown): type is ConnectionType =>
  connectionTypes.includes(type as ConnectionType);

export const isValidFrame = (frame: unknown): frame is Frame => frames.includes(frame as Frame);

export type SharedPlace = {
  readonly connectionType: ConnectionType;
  readonly clusterSpecifier: string;
  readonly frame: Frame;
  /** What follows within the frame: "/api/pods", or nothing. */
  readonly tail?: string;
  readonly query?: Readonly<Record<string, string | undefined>>;
};

/** "ostrel://app/open/direct/0123456789abcdef0123456789abcdef/cluster/api/pods" */
export const getCustomProtocolUrl = ({
  connectionType,
  clusterSpecifier,
  frame,
  tail = "",
  query = {},
}: SharedPlace): string => {
  const given = Object.entries(query).flatMap(([name, value]) => (value ? [[name, value]] : []));
  const search = new URLSearchParams(given).toString();

  return `ostrel://app/open/${connectionType}/${clusterSpecifier}/${frame}${tail}${search && `?${search}`}`;
};

/** Wraps a link of ours so that it travels as a link to a web page, which hands it back to the application. */
export const getOstrelLauncherUrlAt = (frontendUrl: string, link: string): string =>
  `${frontendUrl}/ostrel-launcher?c=${encodeURIComponent(link)}`;

/** The same with the page that all users have. Without one, the link stays as it is. */
export const getOstrelLauncherUrlInjectionToken =
  getServiceInjectionToken<(link: string) => string>("get-ostrel-launcher-url");

export const publicExtensionDeepLinkPath = "/open/extension";

/** Opens an extension in the application of whoever follows it, by the platform's front end where there is one. */
export const getPublicExtensionLink = ({
  frontendUrl,
  name,
}: {
  readonly frontendUrl: string;
  readonly name: string;
}): string => {
  const beginning = `ostrel://app${publicExtensionDeepLinkPath}?name=`;

  return frontendUrl
    ? getOstrelLauncherUrlAt(frontendUrl, beginning) + name
    : `${beginning}${name}`;
};

/** Names a cluster without telling where it is. */
export const getClusterAddressHash = (address: string | null | undefined): string => {
  if (!address) {
    throw new Error("Unknown cluster address, unable to create hash for it");
  }

  return bytesToHex(sha256(utf8ToBytes(address))).slice(0, 32);
};

/** The source of clusters that spaces share. */
export const spacesSource = "OstrelSpaces";

export const kubeClusterEntityKindData = clusterEntityKind;

/** The cluster of a link, as the catalog has it. */
export type SharedClusterMatch = {
  readonly clusterId: string;
  readonly entityUid: string;
  /** The address of the API server, if the link names the cluster by it. */
  readonly server?: string;
};

/** Carries the link that the user wants to share. */
export const openShareMenuChannel = getMessageChannelToMain<string>("open-share-menu-channel");

export const getNavigateToSharedEntityIdChannel = getRequestChannel<
  { readonly connectionType: string; readonly clusterSpecifier: string },
  SharedClusterMatch | undefined
>("get-navigate-to-shared-entity-id-channel");

/** Gives the address of a cluster's API server. */
export const getClusterServerChannel = getRequestChannel<string, string | null>(
  "get-cluster-server-channel",
);

/** Shows what a link of ours leads to. */
export const navigateToSharedUrlInjectionToken =
  getServiceInjectionToken<(link: string) => Promise<void>>("navigate-to-shared-url");
