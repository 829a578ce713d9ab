/*
 * Keeps the table of served kinds and finds them by version, path, collection or kind. createKinds
 * fills one map, keyed by group name, from the recording; serve later replaces or deletes the
 * entry of a group according to its custom resource definitions. Each entry holds the group in its
 * recorded form, for discovery, and the same content as a flat list of resources, for the lookups.
 * Both are always set together, so they cannot disagree.
 */
import type { RecordedGroup, RecordedResource, Schema } from "./recording.ts";
import { getRecording } from "./recording.ts";
import type { StoredObject } from "./store.ts";

/** A kind as one version of its group serves it. */
export type Resource = {
  /**
   * Empty for the core group.
   */
  readonly group: string;
  readonly version: string;
  /**
   * The name in paths, such as "pods".
   */
  readonly plural: string;
  readonly kind: string;
  readonly isNamespaced: boolean;
  readonly isCustom: boolean;
  readonly verbs: readonly string[];
  /**
   * Only the last part of the name, such as "status".
   */
  readonly subresources: readonly string[];
  /**
   * Undefined if the recording or the definition has no schema for this kind and version.
   */
  readonly schema: Schema | undefined;
  /** Where its objects are stored, for all versions. */
  readonly collection: string;
};

/**
 * The group "apps" with "v1" gives "apps/v1"; the core group has no prefix and gives "v1".
 */
export const getApiVersion = ({ group, version }: Pick<Resource, "group" | "version">) =>
  group ? `${group}/${version}` : version;

const getKindKey = (group: string, version: string, kind: string) => `${group}/${version}/${kind}`;

const recordedSchemas = (() => {
  // Filled on first use and then kept, so the schemas are indexed once. A schema that names
  // several kinds is entered under each of them, and a later schema replaces an earlier one with
  // the same key.
  let schemas: Map<string, Schema> | undefined;

  return () => {
    schemas ??= new Map(
      Object.values(getRecording().schemas).flatMap((schema) =>
        (schema["x-kubernetes-group-version-kind"] ?? []).map(
          ({ group, version, kind }) => [getKindKey(group, version, kind), schema] as const,
        ),
      ),
    );

    return schemas;
  };
})();

const customVerbs = [
  "delete",
  "deletecollection",
  "get",
  "list",
  "patch",
  "create",
  "update",
  "watch",
];

// The versions in the order in which Kubernetes prefers them: v2, v1, v1beta1, v1alpha1, others.
const compareVersions = (one: string, other: string) => {
  // Yields stage, major and minor for comparison in this order: "v2" gives [3, 2, 0], "v1beta2"
  // gives [2, 1, 2], and a name outside the pattern gives [0, 0, 0].
  const rank = (version: string) => {
    const [, major, stage, minor = 0] = /^v(\d+)(?:(alpha|beta)(\d+))?$/.exec(version) ?? [];

    return major
      ? [{ alpha: 1, beta: 2 }[stage ?? ""] ?? 3, Number(major), Number(minor)]
      : [0, 0, 0];
  };
  const [left, right] = [rank(one), rank(other)];
  // The first part that differs decides, and the higher one sorts first: "v1" against "v1beta1"
  // gives 2 - 3 = -1, so "v1" leads. Without a difference, as between two names outside the
  // pattern, the alphabet decides.
  const difference = left.map((part, index) => (right[index] ?? 0) - part).find(Boolean);

  return difference ?? one.localeCompare(other);
};

/**
 * The part of a custom resource definition's spec that is read here.
 */
type ServedDefinition = {
  readonly group: string;
  /**
   * The intersection lets one record type serve for single names such as plural and for lists such
   * as shortNames, without casts.
   */
  readonly names: Record<string, string & string[]>;
  readonly scope: "Namespaced" | "Cluster";
  readonly versions: readonly {
    readonly name: string;
    readonly served: boolean;
    readonly schema?: { readonly openAPIV3Schema?: Schema };
    readonly subresources?: { readonly status?: object; readonly scale?: object };
  }[];
};

/**
 * Brings the definitions of one group into the form of a recorded group, so that discovery can
 * treat both alike. The versions are the union of those served by any definition, without
 * duplicates and with the preferred one first.
 */
const describeCustomGroup = (
  group: string,
  definitions: readonly ServedDefinition[],
): RecordedGroup => ({
  metadata: { name: group },
  versions: [
    ...new Set(
      definitions.flatMap(({ versions }) =>
        versions.filter(({ served }) => served).map(({ name }) => name),
      ),
    ),
  ]
    .sort(compareVersions)
    .map((version) => ({
      version,
      resources: definitions.flatMap(({ names, scope, versions }): RecordedResource[] => {
        // A definition adds nothing to a version that it lacks or does not serve. If one serves v1
        // and another v1 and v1beta1, v1 lists both resources and v1beta1 only the second.
        const served = versions.find(({ name, served }) => served && name === version);
        const responseKind = { group, version, kind: names.kind ?? "" };

        return served
          ? [
              {
                resource: names.plural ?? "",
                responseKind,
                scope,
                singularResource: names.singular ?? "",
                verbs: customVerbs,
                ...(names.shortNames && { shortNames: names.shortNames }),
                ...(names.categories && { categories: names.categories }),
                subresources: [
                  ...(served.subresources?.status
                    ? [{ subresource: "status", responseKind, verbs: ["get", "patch", "update"] }]
                    : []),
                  ...(served.subresources?.scale
                    ? [
                        {
                          subresource: "scale",
                          responseKind: { group: "autoscaling", version: "v1", kind: "Scale" },
                          verbs: ["get", "patch", "update"],
                        },
                      ]
                    : []),
                ],
              },
            ]
          : [];
      }),
    })),
});

type FindSchema = (version: string, kind: string) => Schema | undefined;

/**
 * Flattens a group into one entry for each resource in each version. The search for schemas is
 * passed in because recorded and custom kinds keep theirs in different places. Entries of the same
 * resource in several versions share one collection.
 */
const getResources = (
  { metadata: { name: group = "" }, versions }: RecordedGroup,
  isCustom: boolean,
  findSchema: FindSchema,
): Resource[] =>
  versions.flatMap(({ version, resources }) =>
    resources.map(({ resource, responseKind, scope, verbs, subresources = [] }) => ({
      group,
      version,
      plural: resource,
      kind: responseKind.kind,
      isNamespaced: scope === "Namespaced",
      isCustom,
      verbs,
      subresources: subresources.map(({ subresource }) => subresource),
      schema: findSchema(version, responseKind.kind),
      collection: `${group}/${resource}`,
    })),
  );

/** All kinds that a cluster serves: those it was built with, and those of custom resource definitions. */
export const createKinds = () => {
  // Keyed by the group's name, with an empty key for the core group.
  const served = new Map<
    string,
    { readonly group: RecordedGroup; readonly resources: readonly Resource[] }
  >();

  for (const group of getRecording().groups) {
    const { name = "" } = group.metadata;
    const findSchema: FindSchema = (version, kind) =>
      recordedSchemas().get(getKindKey(name, version, kind));
    served.set(name, { group, resources: getResources(group, false, findSchema) });
  }

  const findInGroup = (group: string, isWanted: (resource: Resource) => boolean) =>
    served.get(group)?.resources.find(isWanted);

  return {
    /** Takes over the custom resource definitions that there are now in a group. */
    serve: (name: string, objects: readonly StoredObject[]) => {
      // Expects all definitions of the group, since the old entry is replaced as a whole: a kind
      // that is left out is no longer served.
      const definitions = objects.map(({ spec }) => spec as ServedDefinition);
      const group = describeCustomGroup(name, definitions);
      const findSchema: FindSchema = (version, kind) =>
        definitions
          .find(({ names }) => names.kind === kind)
          ?.versions.find((one) => one.name === version)?.schema?.openAPIV3Schema;

      // Without a served version, as after the last definition is gone, the group disappears from
      // discovery instead of staying as an empty one.
      if (group.versions.length > 0) {
        served.set(name, { group, resources: getResources(group, true, findSchema) });
      } else {
        served.delete(name);
      }
    },
    getGroups: () => [...served.values().map(({ group }) => group)],
    // An unknown group or version gives an empty list, not undefined.
    getOfVersion: (group: string, version: string) =>
      served.get(group)?.resources.filter((resource) => resource.version === version) ?? [],
    find: (group: string, version: string, plural: string) =>
      findInGroup(group, (one) => one.version === version && one.plural === plural),
    // The group is the part before the slash: "batch" for "batch/jobs", empty for "/pods". If
    // several versions share the collection, the first in the group's order is returned.
    findByCollection: (collection: string) =>
      findInGroup(collection.split("/")[0] ?? "", (one) => one.collection === collection),
    // A version without a slash, such as "v1", belongs to the core group; "apps/v1" is looked up
    // in "apps".
    findByKind: (apiVersion: string, kind: string) =>
      findInGroup(
        apiVersion.includes("/") ? (apiVersion.split("/")[0] ?? "") : "",
        (one) => one.kind === kind && getApiVersion(one) === apiVersion,
      ),
  };
};

export type Kinds = ReturnType<typeof createKinds>;
