import { promisify } from "node:util";
import { gunzip } from "node:zlib";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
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
  readonly creationTimestamp: string;
  /** That of the secret. */
  readonly name: string;
  readonly namespace: string;
  readonly labels: { readonly name: string; readonly version: string };
};

/**
 * The record that helm has of a revision, as far as it is read here. Whoever may write secrets in a namespace
 * can write any text in it, so which release it is of tells only where it is kept.
 */
type StoredRelease = {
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
            // Anybody may write a secret of this type that says of no release whose it is.
            ["labelSelector", `owner=helm,version,${releaseName ? `name=${releaseName}` : "name"}`],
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

/** In bytes. A secret of 1 MB can unpack to a thousand times its size, but no chart does. */
const largestRelease = 20 * 1024 * 1024;

const unzip = withConcurrencyLimit(4)(promisify(gunzip));

/** Something else than helm has written it. */
export class UnreadableRelease extends Error {}

const unpack = async (packed: Buffer): Promise<StoredRelease> => {
  try {
    const text = await unzip(packed, { maxOutputLength: largestRelease });

    const content = JSON.parse(text.toString("utf8"));

    if (!content?.info || !content.chart?.metadata) {
      throw new Error("It is no release");
    }

    return content;
  } catch (cause) {
    throw new UnreadableRelease("What the cluster keeps of the release is unreadable", { cause });
  }
};

const fromBase64 = (text: string) => Buffer.from(text, "base64");

export const readStoredReleaseInjectable = getInjectable({
  id: "read-stored-release",
  lifecycle: ofCluster,
  instantiate: (di, clusterId: string) => {
    const get = di.inject(apiKubeGetInjectionToken, clusterId);

    return async ({ namespace, name }: StoredRevision): Promise<StoredRelease> => {
      const { data } = unwrapResult(await get({ path: getPath(namespace, name) })) as {
        readonly data?: { readonly release?: string };
      };
      // Helm writes it in Base64, and the cluster does so once more.
      return unpack(fromBase64(fromBase64(data?.release ?? "").toString("latin1")));
    };
  },
});

/** One without content is unreadable. */
export const toListedRelease = (
  { namespace, labels, creationTimestamp }: StoredRevision,
  content?: StoredRelease,
): ListedHelmRelease => {
  const { name = "", version = "", appVersion = "" } = content?.chart.metadata ?? {};

  return {
    name: labels.name,
    namespace,
    revision: Number(labels.version) || 0,
    updated: content?.info.last_deployed ?? creationTimestamp,
    status: content?.info.status ?? "unreadable",
    chart: content ? `${name}-${version}` : "",
    chartName: name,
    chartVersion: version,
    appVersion,
  };
};
