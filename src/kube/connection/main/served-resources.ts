/*
 * Lists the kinds that a cluster serves, whatever their versions, by asking /api and /apis. A
 * cluster that knows aggregated discovery puts all resources into these two answers. Otherwise
 * they name only versions or groups, and each version is read by a request of its own. Both ways
 * lead to the same flat list, which is thinned out at the end.
 */
import type { FetchJson } from "./fetch-json.ts";

/** What a cluster serves: the plural name of a kind, and its group, which is empty for the core group. */
export type ServedResource = {
  readonly group: string;
  readonly resource: string;
  readonly isNamespaced: boolean;
};

/** "/api/pods", "/apis/apps/deployments" */
export const toApiString = ({ group, resource }: ServedResource): string =>
  group ? `/apis/${group}/${resource}` : `/api/${resource}`;

type GroupsWithResources = {
  readonly kind: "APIGroupDiscoveryList";
  /**
   * The core group has no name here, so a missing name becomes the empty group.
   */
  readonly items: readonly {
    readonly metadata: { readonly name?: string };
    readonly versions: readonly {
      readonly resources?: readonly { readonly resource: string; readonly scope: string }[];
    }[];
  }[];
};

type Versions = { readonly kind: "APIVersions"; readonly versions: readonly string[] };

type Groups = {
  readonly kind: "APIGroupList";
  readonly groups: readonly {
    readonly name: string;
    readonly versions: readonly { readonly groupVersion: string }[];
  }[];
};

type Resources = {
  readonly resources: readonly { readonly name: string; readonly namespaced: boolean }[];
};

/**
 * The aggregated forms come first, the newer before the older. A server that knows neither can
 * still answer with plain JSON, and the kind in the answer tells which form came.
 */
const accept = [
  "application/json;g=apidiscovery.k8s.io;v=v2;as=APIGroupDiscoveryList",
  "application/json;g=apidiscovery.k8s.io;v=v2beta1;as=APIGroupDiscoveryList",
  "application/json",
].join();

/** Asks for everything at once, and older clusters for each group by itself. */
export const findServedResources = async (
  fetchJson: FetchJson,
  signal: AbortSignal,
): Promise<readonly ServedResource[]> => {
  /** A group that fails to answer is left out. */
  const readVersion = async (group: string, path: string): Promise<readonly ServedResource[]> => {
    try {
      const { resources } = (await fetchJson(path, { signal })) as Resources;

      // A name with a slash, such as "pods/log", is a subresource and no kind of its own.
      return resources
        .filter(({ name }) => !name.includes("/"))
        .map(({ name, namespaced }) => ({ group, resource: name, isNamespaced: namespaced }));
    } catch {
      // A request that failed through the abort must not pass for a group without resources.
      signal.throwIfAborted();

      return [];
    }
  };

  // Unlike in readVersion, a failure here rejects the whole search.
  const read = async (path: "/api" | "/apis") => {
    const answer = (await fetchJson(path, { signal, headers: { accept } })) as
      | GroupsWithResources
      | Groups
      | Versions;

    if (answer.kind === "APIGroupDiscoveryList") {
      return answer.items.flatMap(({ metadata: { name: group = "" }, versions }) =>
        versions.flatMap(({ resources = [] }) =>
          resources.map(({ resource, scope }) => ({
            group,
            resource,
            isNamespaced: scope === "Namespaced",
          })),
        ),
      );
    }

    // For the group "apps", the version "apps/v1" is read from /apis/apps/v1. The core version
    // "v1" is read from /api/v1.
    const lists =
      answer.kind === "APIGroupList"
        ? answer.groups.flatMap(({ name, versions }) =>
            versions.map(({ groupVersion }) => readVersion(name, `/apis/${groupVersion}`)),
          )
        : answer.versions.map((version) => readVersion("", `/api/${version}`));

    return (await Promise.all(lists)).flat();
  };

  // The Map below keeps one entry for each text of toApiString: at the place of the first version
  // found, with the value of the last.
  const found = (await Promise.all([read("/api"), read("/apis")])).flat();

  // A kind is served in several versions.
  return [...new Map(found.map((served) => [toApiString(served), served])).values()];
};
