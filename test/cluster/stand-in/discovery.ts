/*
 * Builds the answers that tell clients which groups, versions, resources and schemas there are.
 * answerDiscovery decides by the depth of the path between a list of groups, one group, and the
 * resources of one version; answerOpenApi gives the index of documents or a single document put
 * together from operations and schemas. Both read the kinds anew on each call, so a change in the
 * served custom resources shows in the next answer. Undefined means that the path leads to no
 * served group or version.
 */
import { createHash } from "node:crypto";
import { getApiVersion, type Kinds } from "./kinds.ts";
import { getRecording, type RecordedGroup } from "./recording.ts";

const describeVersion = (group: string, version: string) => ({
  groupVersion: getApiVersion({ group, version }),
  version,
});

const describeGroup = ({ metadata, versions }: RecordedGroup) => {
  const described = versions.map(({ version }) => describeVersion(metadata.name ?? "", version));

  // The first version is announced as the preferred one, so the order of a group's versions
  // matters.
  return { name: metadata.name, versions: described, preferredVersion: described[0] };
};

const describeResources = (group: RecordedGroup, wanted: string) => {
  // A version that the group does not have makes the whole result undefined.
  const found = group.versions.find(({ version }) => version === wanted);
  const groupVersion = getApiVersion({ group: group.metadata.name ?? "", version: wanted });

  return (
    found && {
      kind: "APIResourceList",
      // The core group's list goes without.
      ...(group.metadata.name && { apiVersion: "v1" }),
      groupVersion,
      resources: found.resources.flatMap((resource) => {
        const namespaced = resource.scope === "Namespaced";
        // Group and version appear only where they differ from those of the list. In the list of
        // apps/v1, a kind of apps/v1 gives just its name, while a Scale of autoscaling/v1 gives
        // all three.
        const own = ({ group: ofKind, version, kind }: typeof resource.responseKind) => ({
          ...(version &&
            getApiVersion({ group: ofKind, version }) !== groupVersion && {
              group: ofKind,
              version,
            }),
          kind,
        });

        // Sub-resources follow their resource in the same flat list, with both names joined, as in
        // "pods/log".
        return [
          {
            name: resource.resource,
            singularName: resource.singularResource,
            namespaced,
            ...own(resource.responseKind),
            verbs: resource.verbs,
            ...(resource.shortNames && { shortNames: resource.shortNames }),
            ...(resource.categories && { categories: resource.categories }),
          },
          ...(resource.subresources ?? []).map(({ subresource, responseKind, verbs }) => ({
            name: `${resource.resource}/${subresource}`,
            singularName: "",
            namespaced,
            ...own(responseKind),
            verbs,
          })),
        ];
      }),
    }
  );
};

/** The content type of all groups with all their resources in one answer. */
export const aggregatedDiscovery =
  "application/json;g=apidiscovery.k8s.io;v=v2;as=APIGroupDiscoveryList";

/** The cluster's lists of its kinds below `/api` and `/apis`. */
export const answerDiscovery = (kinds: Kinds, path: string, accept: string): object | undefined => {
  const groups = kinds.getGroups();
  // Dropping empty parts makes slashes at either end harmless: "/apis/batch/v1/" gives the root
  // "apis" and the rest ["batch", "v1"].
  const [root, ...rest] = path.split("/").filter(Boolean);
  // The core group is the one without a name; it is listed below /api, all others below /apis.
  const named = groups.filter(({ metadata }) => metadata.name);

  if (rest.length === 0) {
    const ofRoot = root === "api" ? groups.filter(({ metadata }) => !metadata.name) : named;

    // A client that accepts this type gets the groups with their resources at once and needs no
    // further request for each version.
    if (accept.includes(aggregatedDiscovery)) {
      return {
        kind: "APIGroupDiscoveryList",
        apiVersion: "apidiscovery.k8s.io/v2",
        metadata: {},
        items: ofRoot,
      };
    }

    return root === "api"
      ? { kind: "APIVersions", versions: ["v1"], serverAddressByClientCIDRs: [] }
      : { kind: "APIGroupList", apiVersion: "v1", groups: named.map(describeGroup) };
  }

  // Below /api the path has no group: "/api/v1" gives an undefined name, which equals the missing
  // name of the core group, and the version "v1". Below /apis, "/apis/batch" leaves the version
  // undefined and so leads to the description of the group.
  const [name, version] = root === "api" ? [undefined, rest[0]] : rest;
  const group = groups.find(({ metadata }) => metadata.name === name);

  if (!group) {
    return undefined;
  }

  return version
    ? describeResources(group, version)
    : { kind: "APIGroup", apiVersion: "v1", ...describeGroup(group) };
};

const describeOperations = (kinds: Kinds, group: string, version: string) => {
  const base = group ? `/apis/${group}/${version}` : `/api/${version}`;

  return Object.fromEntries(
    kinds.getOfVersion(group, version).flatMap(({ plural, kind, isNamespaced }) => {
      const kindOfOperation = { "x-kubernetes-group-version-kind": { group, version, kind } };
      // Clients such as kubectl look for these query parameters in the document to learn whether
      // the server supports them, for example before a dry run on the server.
      const parameters = ["dryRun", "fieldManager", "fieldValidation"].map((name) => ({
        name,
        in: "query",
        schema: { type: "string", uniqueItems: true },
      }));
      // Only namespaced kinds get the middle part: "/api/v1/namespaces/{namespace}/pods", but
      // "/api/v1/nodes".
      const collection = `${base}/${isNamespaced ? "namespaces/{namespace}/" : ""}${plural}`;

      return [
        [
          collection,
          {
            get: { "x-kubernetes-action": "list", ...kindOfOperation },
            post: { "x-kubernetes-action": "post", parameters, ...kindOfOperation },
          },
        ],
        [
          `${collection}/{name}`,
          {
            get: { "x-kubernetes-action": "get", ...kindOfOperation },
            put: { "x-kubernetes-action": "put", parameters, ...kindOfOperation },
            patch: { "x-kubernetes-action": "patch", parameters, ...kindOfOperation },
          },
        ],
      ];
    }),
  );
};

/**
 * Searching the serialised text finds references at any depth. A name comes back as often as it
 * occurs, so callers have to deal with duplicates.
 */
const getReferences = (value: unknown): string[] =>
  [...JSON.stringify(value).matchAll(/"#\/components\/schemas\/([^"]+)"/g)].map(
    ([, name = ""]) => name,
  );

const describeSchemas = (kinds: Kinds, group: string, version: string) => {
  const { schemas } = getRecording();
  const collected: Record<string, object> = {};
  const ofVersion = kinds.getOfVersion(group, version);

  // The schemas of custom kinds come from their definitions and are built here; those of other
  // kinds are picked from the recording by group and version.
  if (ofVersion.some(({ isCustom }) => isCustom)) {
    const metadata = "io.k8s.apimachinery.pkg.apis.meta.v1.ObjectMeta";

    for (const { kind, schema } of ofVersion) {
      // The group's parts are reversed in the name: CronTab in v1 of "stable.example.com" becomes
      // "com.example.stable.v1.CronTab". The definition's own properties may replace apiVersion
      // and kind, but metadata comes after them and thus always refers to the shared ObjectMeta.
      collected[`${group.split(".").reverse().join(".")}.${version}.${kind}`] = {
        ...schema,
        type: "object",
        properties: {
          apiVersion: { type: "string" },
          kind: { type: "string" },
          ...schema?.properties,
          metadata: { allOf: [{ $ref: `#/components/schemas/${metadata}` }] },
        },
        "x-kubernetes-group-version-kind": [{ group, version, kind }],
      };
    }
  } else {
    for (const [name, schema] of Object.entries(schemas)) {
      const isOfVersion = schema["x-kubernetes-group-version-kind"]?.some(
        (one) => one.group === group && one.version === version,
      );

      if (isOfVersion) {
        collected[name] = schema;
      }
    }
  }

  // A document has to contain whatever its schemas refer to, so references are followed until none
  // are pending.
  const pending = getReferences(collected);

  for (let name = pending.pop(); name; name = pending.pop()) {
    const schema = schemas[name];

    // Skipping what is already collected ends the loop for schemas that refer to themselves or to
    // each other. A name without a recorded schema is passed over.
    if (schema && !collected[name]) {
      collected[name] = schema;
      pending.push(...getReferences(schema));
    }
  }

  return collected;
};

/** The OpenAPI documents, one for each version of a group. */
export const answerOpenApi = (kinds: Kinds, path: string): object | undefined => {
  // Both "/openapi/v3" and "/openapi/v3/" leave nothing over and lead to the index.
  const document = path.replace(/^\/openapi\/v3\/?/, "");

  if (!document) {
    return {
      paths: Object.fromEntries(
        kinds.getGroups().flatMap((group) =>
          group.versions.map(({ version, resources }) => {
            const name = group.metadata.name ? `apis/${group.metadata.name}/${version}` : "api/v1";
            // The hash follows the resources, so the address changes with them and a client that
            // caches by address fetches the document again.
            const hash = createHash("sha256").update(JSON.stringify(resources)).digest("hex");

            return [name, { serverRelativeURL: `/openapi/v3/${name}?hash=${hash}` }];
          }),
        ),
      ),
    };
  }

  // "apis/batch/v1" gives the group "batch" and the version "v1"; "api/v1" has no group part and
  // falls back to the empty name, as the core group does in the comparison below.
  const [, group = "", version = ""] = /^(?:api|apis\/([^/]+))\/([^/]+)$/.exec(document) ?? [];
  const isServed = kinds
    .getGroups()
    .some(
      ({ metadata, versions }) =>
        (metadata.name ?? "") === group && versions.some((one) => one.version === version),
    );

  return isServed
    ? {
        openapi: "3.0.0",
        info: { title: "Kubernetes", version: getRecording().version.gitVersion },
        paths: describeOperations(kinds, group, version),
        components: { schemas: describeSchemas(kinds, group, version) },
      }
    : undefined;
};
