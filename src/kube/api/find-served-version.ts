/*
 * Asks a cluster which version of an API group serves a resource. A base path leads to its group,
 * whose versions are put in order, and then to the resources of one version after another, until
 * the name turns up. An aborted request for a group ends the search, while other failures lead on
 * to the next candidate.
 */
import { isAbortError } from "#core/utilities/errors/errors.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { isPlainRecord } from "./documents.ts";
import type { KubeJsonApi } from "./kube-json-api.ts";
import { parseKubeApi } from "./paths.ts";

export type ServedVersion = {
  readonly apiPrefix: string;
  readonly apiGroup: string;
  readonly apiVersionPreferred: string;
};

type Search = {
  readonly request: Pick<KubeJsonApi, "getV2">;
  /** The plural name: "ingresses" */
  readonly resource: string;
  /** Where to look, in this order. */
  readonly apiBases: readonly (string | undefined)[];
  readonly allowedUsableVersions?: Readonly<Record<string, readonly string[]>> | undefined;
  readonly init?: RequestInit | undefined;
};

type GroupVersion = { readonly groupVersion: string; readonly version: string };

/** Finds the first version of the first group that serves a resource. */
export const findServedVersion = async ({
  request,
  resource,
  apiBases,
  allowedUsableVersions = {},
  init,
}: Search): Promise<Result<ServedVersion, unknown>> => {
  // A base given twice is asked for once, at its first place in the order.
  for (const apiBase of new Set(apiBases.filter(isDefined))) {
    const parsed = parseKubeApi(apiBase);

    if (!parsed) {
      continue;
    }

    const { apiPrefix, apiGroup } = parsed;
    const group = await request.getV2({ path: `${apiPrefix}/${apiGroup}`, init });

    // Otherwise an abort would pass for a group that isn't served, and the search would go on.
    if (!group.isOk && isAbortError(group.error)) {
      return group;
    }

    // A group without an entry is not restricted. With `{ policy: ["v1beta1"] }`, "v1" is skipped
    // even where the server prefers it.
    const allowed = allowedUsableVersions[apiGroup];
    const versions = group.isOk ? getOrderedVersions(group.value) : [];

    for (const { groupVersion, version } of versions) {
      if (allowed && !allowed.includes(version)) {
        continue;
      }

      const served = await request.getV2({ path: `${apiPrefix}/${groupVersion}`, init });

      // The name comes from the base itself; `resource` is used only in the error below.
      if (served.isOk && hasResource(served.value, parsed.resource)) {
        return result.ok({ apiPrefix, apiGroup, apiVersionPreferred: version });
      }
    }
  }

  return result.error(new Error(`Can't find working API for the Kubernetes resource ${resource}`));
};

/** The server's preferred version first. */
const getOrderedVersions = (group: unknown): readonly GroupVersion[] => {
  if (!isPlainRecord(group) || !isPlainRecord(group.preferredVersion)) {
    return [];
  }

  const preferred = group.preferredVersion as GroupVersion;
  const versions = Array.isArray(group.versions) ? (group.versions as GroupVersion[]) : undefined;

  // Preferring v1 among v1beta1 and v1 gives v1, v1beta1, so v1 isn't asked for twice.
  return versions
    ? [preferred, ...versions.filter(({ groupVersion }) => groupVersion !== preferred.groupVersion)]
    : [];
};

const hasResource = (list: unknown, resource: string) =>
  isPlainRecord(list) &&
  Array.isArray(list.resources) &&
  list.resources.some(({ name }) => name === resource);
