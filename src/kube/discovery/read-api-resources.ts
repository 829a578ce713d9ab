/*
 * Turns the discovery documents of a Kubernetes API server into one flat list of resources and
 * subresources. The `kind` of each first answer decides whether it already holds the resources or
 * just names versions, which are then asked for one by one. Both ways end in entries of the same
 * shape. A failure of `/api` or `/apis` fails the whole read, while a failure of a single version
 * costs no more than its own entries.
 */
import { type Result, result } from "#core/utilities/results/result.ts";
import { type ApiResource, acceptedDiscovery } from "./contracts.ts";

type Get = (path: string, accept?: string) => Promise<Result<unknown>>;

/** Some servers write an empty one as `null`. */
type List<Item> = readonly Item[] | null;

type ResponseKind = { readonly group: string; readonly version: string; readonly kind: string };

type Discovered = {
  readonly kind: "APIGroupDiscoveryList";
  readonly items: List<{
    readonly metadata: { readonly name?: string };
    readonly versions: List<{
      readonly version: string;
      readonly resources?: List<{
        readonly resource: string;
        readonly singularResource?: string;
        readonly shortNames?: List<string>;
        readonly scope: "Namespaced" | "Cluster";
        readonly responseKind?: ResponseKind;
        readonly subresources?: List<{
          readonly subresource: string;
          readonly responseKind?: ResponseKind;
        }>;
      }>;
    }>;
  }>;
};

type GroupVersion = { readonly groupVersion: string };

type Groups = {
  readonly kind: "APIGroupList";
  readonly groups: List<{
    readonly preferredVersion?: GroupVersion;
    readonly versions: List<GroupVersion>;
  }>;
};

type Versions = { readonly kind: "APIVersions"; readonly versions: List<string> };

type Resources = {
  readonly resources?: List<{
    readonly name: string;
    readonly singularName?: string;
    readonly shortNames?: List<string>;
    readonly namespaced: boolean;
    readonly kind: string;
    readonly group?: string;
    readonly version?: string;
  }>;
};

/** Asks for everything at once. Older servers are asked for each version of each group by itself. */
export const readApiResources = async (get: Get): Promise<Result<readonly ApiResource[]>> => {
  // Asked side by side, but the answers keep this order, so what `/api` serves stands first in the
  // list.
  const answers = await Promise.all(["/api", "/apis"].map((path) => get(path, acceptedDiscovery)));
  const found: ApiResource[] = [];

  for (const answer of answers) {
    if (!answer.isOk) {
      return answer;
    }

    // The format is judged for each answer by itself, so `/api` and `/apis` may differ in it.
    const document = answer.value as Discovered | Groups | Versions;

    found.push(
      ...(document.kind === "APIGroupDiscoveryList"
        ? readDiscovered(document)
        : await readEach(get, getGroupVersions(document))),
    );
  }

  return result.ok(found);
};

/**
 * The singular name comes first. An empty one is dropped, as it could not serve as an alias.
 */
const getAliases = (singular: string | undefined, shortNames: List<string> | undefined) => [
  ...(singular ? [singular] : []),
  ...(shortNames ?? []),
];

/**
 * The resource itself is treated as a subresource with an empty name, put before the real ones:
 * `pods` with `log` in `v1` gives two entries, with the `subResource` "" and "/log". A group
 * without a name is the core one, whose `servedIn` is just the version.
 */
const readDiscovered = ({ items }: Discovered): ApiResource[] =>
  (items ?? []).flatMap(({ metadata: { name: group = "" }, versions }) =>
    (versions ?? []).flatMap(({ version, resources }) =>
      (resources ?? []).flatMap(({ resource, scope, responseKind, subresources, ...names }) =>
        [{ subresource: "", responseKind }, ...(subresources ?? [])].map((each) => ({
          servedIn: group ? `${group}/${version}` : version,
          resource,
          aliases: getAliases(names.singularResource, names.shortNames),
          subResource: each.subresource && `/${each.subresource}`,
          isNamespaced: scope === "Namespaced",
          group: each.responseKind?.group || group,
          version: each.responseKind?.version || version,
          kind: each.responseKind?.kind ?? "",
        })),
      ),
    ),
  );

const getGroupVersions = (document: Groups | Versions): readonly string[] => {
  if (document.kind === "APIVersions") {
    return document.versions ?? [];
  }

  // The preferred version goes first and the set drops its repetition: `v1beta1` and `v1` with
  // `v1` preferred become `v1`, `v1beta1`. A lookup without a version depends on this order.
  const all = (document.groups ?? []).flatMap(({ preferredVersion, versions }) => [
    ...(preferredVersion ? [preferredVersion] : []),
    ...(versions ?? []),
  ]);

  return [...new Set(all.map(({ groupVersion }) => groupVersion))];
};

/** What a server behind the cluster's own does not answer is left out. */
const readEach = async (get: Get, groupVersions: readonly string[]): Promise<ApiResource[]> => {
  // `apps/v1` is asked at `/apis/apps/v1`, and `v1`, which has no group, at `/api/v1`.
  const answers = await Promise.all(
    groupVersions.map((groupVersion) =>
      get(groupVersion.includes("/") ? `/apis/${groupVersion}` : `/api/${groupVersion}`),
    ),
  );

  return answers.flatMap((answer, index) => {
    const servedIn = groupVersions[index] as string;
    // Reversed, so that the version comes first with or without a group: `apps/v1` gives "v1" and
    // "apps", `v1` gives "v1" and an empty group.
    const [ownVersion = "", ownGroup = ""] = servedIn.split("/").reverse();
    const { resources } = (answer.isOk ? answer.value : {}) as Resources;

    return (resources ?? []).map(
      ({ name, singularName, shortNames, namespaced, kind, group, version }) => {
        const [resource = "", subResource] = name.split("/");

        // A group or version of the entry's own wins over that of the list: `deployments/scale` is
        // served in `apps/v1`, but its kind belongs to `autoscaling/v1`.
        return {
          servedIn,
          resource,
          aliases: getAliases(singularName, shortNames),
          subResource: subResource ? `/${subResource}` : "",
          isNamespaced: namespaced,
          group: group ?? ownGroup,
          version: version ?? ownVersion,
          kind,
        };
      },
    );
  });
};
