import type { Http2ServerRequest } from "node:http2";
import { isIP } from "node:net";
import type { TLSSocket } from "node:tls";
import { getClusterIdFromHost } from "#kube/clusters/contracts.ts";
import { apiKubePrefix, pathOfClusters } from "../contracts.ts";

/** The cluster and path that a request asks for. */
export type ClusterAddress = {
  readonly clusterId: string;
  /** Without what leads to the cluster. */
  readonly path: string;
  /** Whether the cluster's own API is asked, rather than what we have for it. */
  readonly isForKubeApi: boolean;
};

const readHost = (host = "") =>
  isIP(host.replace(/:\d+$/, "")) ? undefined : getClusterIdFromHost(host);

/** Finds out which cluster a request is for, by its path, its host, or what the caller takes the server for. */
export const findCluster = ({
  headers,
  url,
  socket,
}: Http2ServerRequest): ClusterAddress | undefined => {
  const [, idInPath, pathBehindId = ""] = inPath.exec(url) ?? [];
  const named = idInPath ?? readHost(headers[":authority"] ?? headers.host);
  const path = idInPath ? pathBehindId : url;

  if (named) {
    return path.startsWith(`${apiKubePrefix}/`)
      ? { clusterId: named, path: path.slice(apiKubePrefix.length), isForKubeApi: true }
      : { clusterId: named, path, isForKubeApi: false };
  }

  // `kubectl get --raw /healthz` leaves out the path that its kubeconfig names.
  const clusterId = readHost((socket as TLSSocket).servername || "");

  return clusterId ? { clusterId, path, isForKubeApi: true } : undefined;
};

const inPath = new RegExp(`^${pathOfClusters}([^/?]+)(.*)$`);
