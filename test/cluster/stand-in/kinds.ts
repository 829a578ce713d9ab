import type { RecordedGroup, RecordedResource, Schema } from "./recording.ts";
import { getRecording } from "./recording.ts";
import type { StoredObject } from "./store.ts";

/** A kind as one version of its group serves it. */
export type Resource = {
  readonly group: string;
  readonly version: string;
  readonly plural: string;
  readonly kind: string;
  readonly isNamespaced: boolean;
  readonly isCustom: boolean;
  readonly verbs: readonly string[];
  readonly subresources: readonly string[];
  readonly schema: Schema | undefined;
  /** Where its objects are stored, for all versions. */
  readonly collection: string;
};

export const getApiVersion = ({ group, version }: Pick<Resource, "group" | "version">) =>
  group ? `${group}/${version}` : version;

const getKindKey = (group: string, version: string, kind: string) => `${group}/${version}/${kind}`;

const recordedSchemas = (() => {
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
  const rank = (version: string) => {
    const [, major, stage, minor = 0] = /^v(\d+)(?:(alpha|beta)(\d+))?$/.exec(version) ?? [];

    return major
      ? [{ alpha: 1, beta: 2 }[stage ?? ""] ?? 3, Number(major), Number(minor)]
      : [0, 0, 0];
  };
  const [left, right] = [rank(one), rank(other)];
  const difference = left.map((part, index) => (right[index] ?? 0) - part).find(Boolean);

  return difference ?? one.localeCompare(other);
};

type ServedDefinition = {
  readonly group: string;
  readonly names: Record<string, string & string[]>;
  readonly scope: "Namespaced" | "Cluster";
  readonly versions: readonly {
    readonly name: string;
    readonly served: boolean;
    readonly schema?: { readonly openAPIV3Schema?: Schema };
    readonly subresources?: { readonly status?: object; readonly scale?: object };
  }[];
};

const describeCustomGroups = (definitions: readonly ServedDefinition[]): RecordedGroup[] =>
  [...Map.groupBy(definitions, ({ group }) => group)].map(([group, ofGroup]) => ({
    metadata: { name: group },
    versions: [
      ...new Set(
        ofGroup.flatMap(({ versions }) =>
          versions.filter(({ served }) => served).map(({ name }) => name),
        ),
      ),
    ]
      .sort(compareVersions)
      .map((version) => ({
        version,
        resources: ofGroup.flatMap(({ names, scope, versions }): RecordedResource[] => {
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
  }));

/** All kinds that a cluster serves: those it was built with, and those of custom resource definitions. */
export const createKinds = () => {
  const builtIn = getRecording().groups;
  const resources = new Map<string, Resource>();
  let groups = builtIn;

  const add = (
    group: RecordedGroup,
    findSchema: (version: string, kind: string) => Schema | undefined,
  ) => {
    const name = group.metadata.name ?? "";

    for (const { version, resources: ofVersion } of group.versions) {
      for (const { resource, responseKind, scope, verbs, subresources = [] } of ofVersion) {
        resources.set(`${name}/${version}/${resource}`, {
          group: name,
          version,
          plural: resource,
          kind: responseKind.kind,
          isNamespaced: scope === "Namespaced",
          isCustom: !builtIn.includes(group),
          verbs,
          subresources: subresources.map(({ subresource }) => subresource),
          schema: findSchema(version, responseKind.kind),
          collection: `${name}/${resource}`,
        });
      }
    }
  };

  const serve = (definitions: readonly StoredObject[]) => {
    const served = definitions.map(({ spec }) => spec as ServedDefinition);
    const custom = describeCustomGroups(served);
    groups = [...builtIn, ...custom];
    resources.clear();

    for (const group of builtIn) {
      add(group, (version, kind) =>
        recordedSchemas().get(getKindKey(group.metadata.name ?? "", version, kind)),
      );
    }

    for (const group of custom) {
      add(
        group,
        (version, kind) =>
          served
            .find((one) => one.group === group.metadata.name && one.names.kind === kind)
            ?.versions.find(({ name }) => name === version)?.schema?.openAPIV3Schema,
      );
    }
  };

  serve([]);

  return {
    /** Takes over the custom resource definitions that there are now. */
    serve,
    getGroups: () => groups,
    getAll: () => [...resources.values()],
    findByCollection: (collection: string) =>
      resources.values().find((resource) => resource.collection === collection),
    find: (group: string, version: string, plural: string) =>
      resources.get(`${group}/${version}/${plural}`),
    findByKind: (apiVersion: string, kind: string) =>
      resources
        .values()
        .find((resource) => resource.kind === kind && getApiVersion(resource) === apiVersion),
  };
};

export type Kinds = ReturnType<typeof createKinds>;
