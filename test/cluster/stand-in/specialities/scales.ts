/*
 * Shows any object with replicas as a Scale, and writes a changed Scale back to the object.
 * Reading and writing both go through the same view, so a client never sees the rest of the
 * object.
 */
import { answer, type Call } from "../call.ts";
import type { Objects } from "../objects.ts";
import { applyPatch } from "../patches.ts";
import { badRequest } from "../refusal.ts";
import type { StoredObject } from "../store.ts";

/**
 * The selector is flattened to text: app "web" and tier "front" become "app=web,tier=front".
 */
const describe = ({ metadata, spec, status }: StoredObject) => ({
  kind: "Scale",
  apiVersion: "autoscaling/v1",
  metadata: {
    name: metadata.name,
    namespace: metadata.namespace,
    uid: metadata.uid,
    resourceVersion: metadata.resourceVersion,
    creationTimestamp: metadata.creationTimestamp,
  },
  spec: { replicas: spec.replicas },
  status: {
    replicas: status?.replicas ?? 0,
    selector: Object.entries(spec.selector?.matchLabels ?? {})
      .map((label) => label.join("="))
      .join(","),
  },
});

/** The part of an object that says how many pods it has. */
export const createScales =
  (objects: Objects) =>
  async ({ method, resource, namespace, name = "", request, readBody, response }: Call) => {
    const body = method === "GET" ? undefined : await readBody();
    const current = objects.get(resource, namespace, name);

    if (!body) {
      answer(response, 200, describe(current));

      return;
    }

    const type = request.headers["content-type"]?.split(";")[0] ?? "";
    // A patch is applied to the Scale and not to the object, because its paths are those of a
    // Scale. Parameters such as a charset are cut off the content type first.
    const scale =
      method === "PUT"
        ? body
        : applyPatch(describe(current), body, type, { schema: undefined, isCustom: false });
    // A Scale without replicas counts as 0, while 2.5 or "3" is refused.
    const replicas = scale.spec?.replicas ?? 0;

    if (!Number.isInteger(replicas)) {
      throw badRequest('Scale in version "v1" cannot be handled as a Scale: spec.replicas');
    }

    // A version or uid in the Scale takes the place of the current one, so that the update gets
    // what the client believes to be current.
    const { resourceVersion, uid } = scale.metadata ?? {};
    const scaled = objects.update(resource, current, {
      ...current,
      metadata: {
        ...current.metadata,
        ...(resourceVersion && { resourceVersion }),
        ...(uid && { uid }),
      },
      spec: { ...current.spec, replicas },
    });
    answer(response, 200, describe(scaled));
  };
