import { promisify } from "node:util";
import { gunzip } from "node:zlib";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { createKubeApiURL } from "#kube/api/paths.ts";
import {
  apiKubeGetInjectionToken,
  kubeMetadataApiInjectionToken,
} from "#kube/internal-proxy/contracts.ts";
import type { ListedHelmRelease } from "../contracts.ts";

// Helm keeps each revision of a release in a secret, with all of its chart. What is in their metadata is enough to
// find the latest ones, which are all that lists and details need.

/** Where a revision of a release is kept. */
export type StoredRevision = {
  readonly uid: string;
  readonly resourceVersion: string;
  /** That of the secret. */
  readonly name: string;
  readonly namespace: string;
  readonly labels: { readonly name: string; readonly version: string };
};

/** What helm knows of a revision, as far as it is read here. */
export type StoredRelease = {
  readonly name: string;
  readonly namespace: string;
  readonly version: number;
  readonly info: {
    readonly status: string;
    readonly last_deployed: string;
    readonly notes?: string;
  };
  readonly chart: {
    readonly metadata: {
      readonly name: string;
      readonly version: string;
      readonly appVersion?: string;
    };
  };
  readonly manifest: string;
};

const ofCluster = getKeyedSingletonLifecycle<string>();

const getPath = (namespace: string | undefined, name?: string) =>
  createKubeApiURL({ apiPrefix: "/api", apiVersion: "v1", resource: "secrets", namespace, name });

/** Gives the latest revision of each release, or of the one with a name. */
export const findLatestRevisionsInjectable = getInjectable({
  id: "find-latest-revisions-of-releases",
  lifecycle: ofCluster,
  instantiate: (di, clusterId: string) => {
    const metadataApi = di.inject(kubeMetadataApiInjectionToken, clusterId);

    return async (namespace?: string, releaseName?: string): Promise<readonly StoredRevision[]> => {
      const { items } = unwrapResult(
        await metadataApi.getV2({
          path: getPath(namespace),
          query: [
            ["fieldSelector", "type=helm.sh/release.v1"],
            ["labelSelector", releaseName ? `owner=helm,name=${releaseName}` : "owner=helm"],
          ],
        }),
      ) as { readonly items: readonly { readonly metadata: StoredRevision }[] | null };
      const latest = new Map<string, StoredRevision>();

      for (const { metadata } of items ?? []) {
        const key = `${metadata.namespace}/${metadata.labels.name}`;
        const known = latest.get(key);

        if (!known || Number(metadata.labels.version) > Number(known.labels.version)) {
          latest.set(key, metadata);
        }
      }

      return [...latest.values()];
    };
  },
});

const unzip = promisify(gunzip);
const fromBase64 = (text: string) => Buffer.from(text, "base64");

export const readStoredReleaseInjectable = getInjectable({
  id: "read-stored-release",
  lifecycle: ofCluster,
  instantiate: (di, clusterId: string) => {
    const get = di.inject(apiKubeGetInjectionToken, clusterId);

    return async ({ namespace, name }: StoredRevision): Promise<StoredRelease> => {
      const { data } = unwrapResult(await get({ path: getPath(namespace, name) })) as {
        readonly data: { readonly release: string };
      };
      // Helm writes it in Base64, and the cluster does so once more.
      const packed = fromBase64(fromBase64(data.release).toString("latin1"));

      return JSON.parse((await unzip(packed)).toString("utf8"));
    };
  },
});

export const toListedRelease = ({
  name,
  namespace,
  version,
  info,
  chart: { metadata: chart },
}: StoredRelease): ListedHelmRelease => ({
  name,
  namespace,
  revision: version,
  updated: info.last_deployed,
  status: info.status,
  chart: `${chart.name}-${chart.version}`,
  chartName: chart.name,
  chartVersion: chart.version,
  appVersion: chart.appVersion ?? "",
});
