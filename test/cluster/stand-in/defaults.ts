/*
 * Learns which values a cluster adds to objects and adds them to other objects. findDefaults
 * compares a sent object with its answer and yields a tree: missing holds values to add at a
 * level, within leads to deeper keys, and items is one merged tree for all elements of a list.
 * addDefaults lets fill apply the tree recorded for a collection, then hands the result to that
 * collection's entry in special, if there is one.
 */
import { randomBytes } from "node:crypto";
import { type Defaults, getRecording } from "./recording.ts";
import type { StoredObject } from "./store.ts";

// biome-ignore lint/suspicious/noExplicitAny: defaults reach every value of every object
type Value = any;

/**
 * Arrays pass this test too, so callers check Array.isArray first.
 */
const isMap = (value: Value) => typeof value === "object" && value !== null;

/**
 * Joins the trees of two list elements. Where both lack the same key, the later value wins:
 * missing {a: 1} and {a: 2, b: 3} become {a: 2, b: 3}.
 */
const merge = (one: Defaults | undefined, other: Defaults | undefined): Defaults | undefined => {
  if (!one || !other) {
    return one ?? other;
  }

  const keys = new Set([...Object.keys(one.within ?? {}), ...Object.keys(other.within ?? {})]);
  const items = merge(one.items, other.items);

  return {
    missing: { ...one.missing, ...other.missing },
    within: Object.fromEntries(
      [...keys].map((key) => [key, merge(one.within?.[key], other.within?.[key]) ?? {}]),
    ),
    ...(items && { items }),
  };
};

/** The defaults that a cluster showed when it answered an object that was sent to it. */
export const findDefaults = (sent: Value, answered: Value): Defaults | undefined => {
  if (Array.isArray(sent)) {
    // Elements are paired by position. Sent [{a: 1}] and answered [{a: 1, b: 2}] give {items:
    // {missing: {b: 2}}}.
    const items = sent
      .map((item, index) => findDefaults(item, answered[index]))
      .reduce(merge, undefined);

    return items && { items };
  }

  if (!isMap(sent)) {
    return undefined;
  }

  const entries = Object.entries<Value>(answered);
  // Presence counts, not the value: a key that was sent as null is not missing.
  const missing = Object.fromEntries(entries.filter(([key]) => !(key in sent)));
  const within = Object.fromEntries(
    entries.flatMap(([key, value]) => {
      const defaults = key in sent ? findDefaults(sent[key], value) : undefined;

      return defaults ? [[key, defaults]] : [];
    }),
  );
  const [hasMissing, hasWithin] = [missing, within].map((found) => Object.keys(found).length > 0);

  // Undefined instead of an empty tree lets the level above leave the key out as well.
  return hasMissing || hasWithin
    ? { ...(hasMissing && { missing }), ...(hasWithin && { within }) }
    : undefined;
};

const fill = (value: Value, { missing, within, items }: Defaults): Value => {
  if (Array.isArray(value)) {
    return items ? value.map((item) => fill(item, items)) : value;
  }

  if (!isMap(value)) {
    return value;
  }

  // The object's own values are spread last and win, even null: missing {a: 1, b: 2} and value {b:
  // 3} give {a: 1, b: 3}.
  const filled = { ...missing, ...value };

  // What is named without a tag, or as the latest one, may have changed.
  if (missing?.imagePullPolicy && /^[^:]+$|:latest$/.test(value.image.split("/").at(-1))) {
    // Only the part after the last slash is tested, so a registry's port is not mistaken for a
    // tag: "host:5000/app" gets Always, "app:1.2" keeps the recorded policy. A policy that the
    // object brings wins in both cases.
    filled.imagePullPolicy = value.imagePullPolicy ?? "Always";
  }

  for (const [key, defaults] of Object.entries(within ?? {})) {
    // Deeper defaults need their parent in the object itself; an absent parent is not created for
    // them.
    if (key in value) {
      filled[key] = fill(value[key], defaults);
    }
  }

  return filled;
};

const addressOfServices = () => {
  const [one = 0, other = 0] = randomBytes(2);

  return `10.96.${one}.${other}`;
};

const rbac = "rbac.authorization.k8s.io";

// What is missing here depends on what is there.
const special: Readonly<
  Record<string, (object: StoredObject, current: StoredObject | undefined) => StoredObject>
> = {
  // The arrow function delays the access to fillBinding, a constant declared further down; naming
  // it directly would throw while the module loads.
  [`${rbac}/rolebindings`]: (binding) => fillBinding(binding),
  [`${rbac}/clusterrolebindings`]: (binding) => fillBinding(binding),
  "/secrets": ({ stringData, ...secret }) =>
    stringData
      ? {
          ...secret,
          data: {
            ...secret.data,
            ...Object.fromEntries(
              Object.entries<string>(stringData).map(([key, text]) => [
                key,
                Buffer.from(text).toString("base64"),
              ]),
            ),
          },
        }
      : secret,
  "/services": (service, current) => {
    // An update that names no address keeps the current one, and a new one is drawn only if there
    // is neither. A given "None" stays and is repeated in clusterIPs.
    const {
      clusterIP = current?.spec.clusterIP ?? addressOfServices(),
      ports,
      type,
    } = service.spec ?? {};

    return type === "ExternalName"
      ? service
      : {
          ...service,
          spec: {
            ...service.spec,
            clusterIP,
            clusterIPs: [clusterIP],
            ...(ports && {
              ports: ports.map((port: { readonly port: number }) => ({
                targetPort: port.port,
                ...port,
              })),
            }),
          },
        };
  },
  "batch/jobs": (job) => {
    // The uid goes into labels and selector, so the metadata must be complete before defaults are
    // added.
    const { uid, name } = job.metadata;
    const { template = {}, selector } = job.spec ?? {};
    const labels = {
      "batch.kubernetes.io/controller-uid": uid,
      "batch.kubernetes.io/job-name": name,
      "controller-uid": uid,
      "job-name": name,
    };

    // A job that brings a selector stays as it is. Otherwise the selector asks for the same uid
    // that the template gets as a label, which ties the job to its own pods.
    return selector
      ? job
      : {
          ...job,
          spec: {
            ...job.spec,
            selector: { matchLabels: { "batch.kubernetes.io/controller-uid": uid } },
            template: {
              ...template,
              metadata: {
                ...template.metadata,
                labels: { ...template.metadata?.labels, ...labels },
              },
            },
          },
        };
  },
};

/**
 * An apiGroup in the binding wins over the one added here. Service accounts belong to the core
 * group and therefore get none.
 */
const fillBinding = (binding: StoredObject): StoredObject => ({
  ...binding,
  roleRef: { apiGroup: rbac, ...binding.roleRef },
  ...(binding.subjects && {
    subjects: binding.subjects.map((subject: { readonly kind: string }) =>
      subject.kind === "ServiceAccount" ? subject : { apiGroup: rbac, ...subject },
    ),
  }),
});

/** An object with all that the cluster adds to it. */
export const addDefaults = (
  collection: string,
  object: StoredObject,
  current?: StoredObject,
): StoredObject => {
  // The recorded defaults come first, so the special cases see the filled object. A collection
  // with neither gets its object back unchanged.
  const defaults = getRecording().defaults[collection];
  const filled = defaults ? fill(object, defaults) : object;

  return special[collection]?.(filled, current) ?? filled;
};
