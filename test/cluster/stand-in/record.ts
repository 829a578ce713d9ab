/*
 * Asks a running cluster for its discovery documents, OpenAPI schemas, initial objects and default
 * values, and keeps them in one compressed JSON file. The steps run at the top level, one after
 * the other: the groups come first, because both the schemas and the samples are looked up by
 * them. Defaults are found by sending sparse samples as dry runs and comparing them with the
 * answers. The file is written last, so a step that throws leaves an earlier recording as it was.
 */
import { readFileSync, writeFileSync } from "node:fs";
import type { OutgoingHttpHeaders } from "node:http";
import { request } from "node:https";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { brotliCompressSync } from "node:zlib";
import { parse } from "yaml";
import { readKubeconfig } from "../kubeconfigs.ts";
import { findDefaults } from "./defaults.ts";
import { type Recording, recordingPath } from "./recording.ts";
import type { StoredObject } from "./store.ts";

// Records what a real cluster tells of its kinds. It should be a fresh one, without custom resources:
//   npx node test/cluster/stand-in/record.ts KUBECONFIG

const { server, login } = readKubeconfig(process.argv[2] ?? "");

/**
 * Resolves with the promise of the body's text, so the await covers reading it as well. An HTTP
 * error status doesn't reject: its JSON is returned like any other, and callers have to look at
 * it.
 */
const ask = async (method: string, path: string, headers: OutgoingHttpHeaders, body?: string) => {
  const { promise, resolve, reject } = Promise.withResolvers<string>();
  request(new URL(path, server), { ...login, method, headers }, (response) =>
    resolve(text(response)),
  )
    .on("error", reject)
    .end(body);

  return JSON.parse(await promise);
};

const read = (path: string, accept = "application/json") => ask("GET", path, { accept });

/**
 * "/apis/apps/v1/deployments?x=y" gives the group "apps", the version "v1" and the plural
 * "deployments". Core paths have no group, and a path that doesn't fit gives an empty object.
 */
const parsePath = (path: string): { group?: string; version?: string; plural?: string } =>
  /^\/(?:api|apis\/(?<group>[^/]+))\/(?<version>[^/]+)\/(?<plural>[^?]+)/.exec(path)?.groups ?? {};

/**
 * With this type, `/api` and `/apis` answer with all resources of their groups at once, instead of
 * mere names and versions.
 */
const aggregated = "application/json;g=apidiscovery.k8s.io;v=v2;as=APIGroupDiscoveryList";
const groups: Recording["groups"] = [
  ...(await read("/api", aggregated)).items,
  ...(await read("/apis", aggregated)).items,
];
const schemas: Recording["schemas"] = {};

for (const { metadata, versions } of groups) {
  for (const { version } of versions) {
    const path = metadata.name ? `apis/${metadata.name}/${version}` : `api/${version}`;
    const { components } = await read(`/openapi/v3/${path}`);
    // The core group comes first, and knows the shared schemas best.
    Object.assign(schemas, { ...components.schemas, ...schemas });
  }
}

const objects: Recording["objects"] = {};
const bootstrapping = "labelSelector=kubernetes.io/bootstrapping=rbac-defaults";

for (const path of [
  "/api/v1/namespaces",
  "/api/v1/nodes",
  "/api/v1/services?fieldSelector=metadata.name=kubernetes",
  `/apis/rbac.authorization.k8s.io/v1/clusterroles?${bootstrapping}`,
  `/apis/rbac.authorization.k8s.io/v1/clusterrolebindings?${bootstrapping}`,
  `/apis/rbac.authorization.k8s.io/v1/roles?${bootstrapping}`,
  `/apis/rbac.authorization.k8s.io/v1/rolebindings?${bootstrapping}`,
  "/apis/apiregistration.k8s.io/v1/apiservices",
  "/apis/scheduling.k8s.io/v1/priorityclasses",
  "/apis/storage.k8s.io/v1/storageclasses",
]) {
  const { group = "", plural } = parsePath(path);
  const { items } = await read(path);
  // Core collections get a key with a leading slash, as "/nodes". Of the metadata only these four
  // fields stay, which drops what belongs to one cluster, such as uids and creation times.
  objects[`${group}/${plural}`] = items.map(({ metadata, ...rest }: StoredObject) => {
    const { name, namespace, labels, annotations } = metadata;

    return { metadata: { name, namespace, labels, annotations }, ...rest };
  });
}

const defaults: Recording["defaults"] = {};
const samples: readonly Record<string, StoredObject>[] = parse(
  readFileSync(join(import.meta.dirname, "samples.yaml"), "utf8"),
  { merge: true },
);

for (const [path = "", content = {}] of samples.flatMap(Object.entries)) {
  const { group = "", version, plural = "" } = parsePath(path);
  // Looks only at the first version that discovery lists for the group.
  const resource = groups
    .find(({ metadata }) => (metadata.name ?? "") === group)
    ?.versions[0]?.resources.find((one) => one.resource === plural);
  // The sample's content comes last, so it can replace the name or any other field here.
  const sent = {
    apiVersion: group ? `${group}/${version}` : version,
    kind: resource?.responseKind.kind,
    metadata: { name: "one" },
    ...content,
  };
  // Turns "/apis/apps/v1/deployments" into "/apis/apps/v1/namespaces/default/deployments". The dry
  // run lets the server fill in defaults without storing anything.
  const place = resource?.scope === "Namespaced" ? "namespaces/default/" : "";
  const { metadata: _, ...answered } = await ask(
    "POST",
    `${path.replace(plural, `${place}${plural}`)}?dryRun=All`,
    { "content-type": "application/json" },
    JSON.stringify(sent),
  );

  // A refused sample must stop the recording, or the fields of the error would be taken for
  // defaults.
  if (answered.kind === "Status") {
    throw new Error(answered.message);
  }

  // Metadata is left out on both sides, since what the server adds there is no default.
  const found = findDefaults({ ...sent, metadata: undefined }, answered);

  if (found) {
    defaults[`${group}/${plural}`] = found;
  }
}

const recording: Recording = {
  version: await read("/version"),
  groups,
  schemas,
  objects,
  defaults,
};
writeFileSync(recordingPath, brotliCompressSync(JSON.stringify(recording)));
