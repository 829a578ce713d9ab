/*
 * Checks objects against the schemas of their kinds, and against rules that schemas don't express.
 * A single walk through an object copies what the schema knows and notes unknown, mistyped and
 * missing fields on the way. Two functions use it: fitToSchema returns the copy and throws on
 * wrong types, and on unknown fields if asked to be strict, while validate looks only at missing
 * fields and adds what may not change. Types are not judged by validate, so an object should have
 * been fitted before.
 */
import { isDeepStrictEqual } from "node:util";
import type { Resource } from "./kinds.ts";
import { resolveSchema, type Schema } from "./recording.ts";
import { badRequest, type Cause, invalid } from "./refusal.ts";
import type { StoredObject } from "./store.ts";

// biome-ignore lint/suspicious/noExplicitAny: schemas reach every value of every object
type Value = any;

/**
 * One set is shared by the whole walk, and each level pushes into it. Paths are written like
 * "spec.containers[0].name".
 */
type Findings = {
  readonly unknown: string[];
  readonly mistyped: { readonly path: string; readonly type: string; readonly value: Value }[];
  readonly missing: string[];
};

const getType = (value: Value) =>
  Array.isArray(value) ? "array" : Number.isInteger(value) ? "integer" : typeof value;

/**
 * 3 passes where a number is expected, but 3.5 doesn't pass as an integer.
 */
const isOfType = (value: Value, expected: string) => {
  const type = getType(value);

  return type === expected || (type === "integer" && expected === "number");
};

/**
 * An empty string counts as missing where a field is required, but 0, false and an empty list
 * don't.
 */
const isEmpty = (value: Value) => value === undefined || value === null || value === "";

/** A value without the fields that its schema doesn't know. */
const examine = (
  value: Value,
  givenSchema: Schema | undefined,
  path: string,
  keepsUnknown: boolean,
  findings: Findings,
): Value => {
  const schema = resolveSchema(givenSchema);

  // Without a type there is nothing to check against, so the value is kept as it is, with all it
  // contains.
  if (!schema?.type || value === null) {
    return value;
  }

  if (!isOfType(value, schema.type)) {
    findings.mistyped.push({ path, type: schema.type, value });

    return value;
  }

  if (schema.type === "array") {
    return value.map((item: Value, index: number) =>
      examine(item, schema.items, `${path}[${index}]`, keepsUnknown, findings),
    );
  }

  const { properties, additionalProperties, required = [] } = schema;
  // An object whose schema names no fields at all is kept whole for built-in kinds. For custom
  // ones its fields are unknown, unless the schema says to preserve them.
  const isOpen =
    schema["x-kubernetes-preserve-unknown-fields"] ||
    (!properties && !additionalProperties && keepsUnknown);

  // Strings, numbers and booleans are done here, since their type has been checked. So are open
  // objects without named fields.
  if (schema.type !== "object" || (isOpen && !properties)) {
    return value;
  }

  const known: Record<string, Value> = {};
  const getPath = (key: string) => (path ? `${path}.${key}` : key);

  for (const [key, item] of Object.entries(value)) {
    // A named field goes before the schema for other keys. Labels have only the latter: a label
    // `app` of 5 is noted as mistyped at "metadata.labels.app".
    const ofKey =
      properties?.[key] ?? (typeof additionalProperties === "object" && additionalProperties);

    // Null means not given: the field is left out and is never unknown, but it is still missing if
    // required.
    if (item === null) {
      continue;
    }

    if (ofKey) {
      known[key] = examine(item, ofKey, getPath(key), keepsUnknown, findings);
    } else if (isOpen || additionalProperties === true) {
      known[key] = item;
    } else {
      findings.unknown.push(getPath(key));
    }
  }

  // Only objects that are there are asked for their required fields, so leaving out an optional
  // parent leaves out its demands too.
  findings.missing.push(...required.filter((key) => isEmpty(value[key])).map(getPath));

  return known;
};

const metadataSchema = {
  $ref: "#/components/schemas/io.k8s.apimachinery.pkg.apis.meta.v1.ObjectMeta",
};

const examineObject = (resource: Resource, { metadata, ...content }: StoredObject) => {
  const findings: Findings = { unknown: [], mistyped: [], missing: [] };
  const { kind, isCustom } = resource;
  // The type is set here because examine passes over a schema without one. Metadata is taken out
  // and walked with the schema that all kinds share.
  const schema = resource.schema && {
    ...resource.schema,
    type: "object" as const,
    // What all objects have is no part of the content, and core events need no time.
    required: (resource.schema.required ?? []).filter(
      (key) => !["apiVersion", "kind", "metadata"].includes(key) && kind !== "Event",
    ),
  };

  return {
    object: {
      ...examine(content, schema, "", !isCustom, findings),
      metadata: examine(metadata, metadataSchema, "metadata", true, findings),
    },
    findings,
  };
};

/** How strictly unknown fields are taken: the parameter `fieldValidation`. */
export type FieldValidation = "Ignore" | "Warn" | "Strict";

/** An object as its kind's schema has it. Refuses values of other types. */
export const fitToSchema = (
  resource: Resource,
  sent: StoredObject,
  validation: FieldValidation,
): StoredObject => {
  const { object, findings } = examineObject(resource, sent);
  // Only the first wrong type is reported, and the content is walked before the metadata.
  const [mistyped] = findings.mistyped;

  if (mistyped) {
    const { path, type, value } = mistyped;

    throw resource.isCustom
      ? invalid(resource, sent.metadata.name, [
          {
            reason: "FieldValueTypeInvalid",
            field: path,
            message: `Invalid value: ${JSON.stringify(getType(value))}: ${path} in body must be of type ${type}: ${JSON.stringify(getType(value))}`,
          },
        ])
      : badRequest(
          `${resource.kind} in version "${resource.version}" cannot be handled as a ${resource.kind}: json: cannot unmarshal ${getType(value)} into Go struct field ${resource.kind}.${path} of type ${type}`,
        );
  }

  // With the other two settings, unknown fields are just absent from the result.
  if (validation === "Strict" && findings.unknown.length > 0) {
    const unknown = findings.unknown.map((path) => `unknown field "${path}"`).join(", ");

    throw badRequest(
      resource.isCustom
        ? `strict decoding error: ${unknown}`
        : `${resource.kind} in version "${resource.version}" cannot be handled as a ${resource.kind}: strict decoding error: ${unknown}`,
    );
  }

  return object;
};

// What only a new object can have otherwise.
const immutable: Readonly<Record<string, readonly string[]>> = {
  "/persistentvolumeclaims": ["spec.accessModes", "spec.storageClassName"],
  "/secrets": ["type"],
  "apps/daemonsets": ["spec.selector"],
  "apps/deployments": ["spec.selector"],
  "apps/replicasets": ["spec.selector"],
  "apps/statefulsets": ["spec.selector", "spec.serviceName", "spec.volumeClaimTemplates"],
  "batch/jobs": ["spec.selector", "spec.template"],
  "rbac.authorization.k8s.io/clusterrolebindings": ["roleRef"],
  "rbac.authorization.k8s.io/rolebindings": ["roleRef"],
  "storage.k8s.io/storageclasses": ["provisioner", "parameters", "volumeBindingMode"],
};

/**
 * Gives undefined as soon as a step is missing, so a field absent from both objects counts as
 * unchanged, and one that is added counts as changed.
 */
const getValue = (object: Value, path: string) =>
  path.split(".").reduce((value, key) => value?.[key], object);

/** What of a pod is fixed once it runs. */
const getFixedSpec = ({ spec }: StoredObject) => {
  // Images may change in a running pod, so they are taken out before comparing. Missing containers
  // become an empty list, which makes no list and an empty one equal.
  const withoutImages = (containers: Value[] = []) =>
    containers.map(({ image: _, ...rest }) => rest);
  const { activeDeadlineSeconds: _, tolerations: __, ...fixed } = spec;

  return {
    ...fixed,
    containers: withoutImages(spec.containers),
    initContainers: withoutImages(spec.initContainers),
  };
};

const getRuleBreaks = (
  { collection }: Resource,
  { spec, data, immutable: isFrozen }: StoredObject,
  current: StoredObject | undefined,
): Cause[] => {
  const labels = spec?.template?.metadata?.labels ?? {};
  const wanted = Object.entries(spec?.selector?.matchLabels ?? {});

  // The template may have more labels than the selector, but not fewer or others: a selector
  // app=web with a template app=api is refused.
  if (/^apps\//.test(collection) && wanted.some(([key, value]) => labels[key] !== value)) {
    return [
      {
        reason: "FieldValueInvalid",
        field: "spec.template.metadata.labels",
        message: `Invalid value: ${JSON.stringify(labels)}: \`selector\` does not match template \`labels\``,
      },
    ];
  }

  // The current object decides. Once it is frozen, the flag must stay and the data must be equal,
  // but data may still change in the very update that sets the flag.
  const isUnfrozen = current?.immutable && (!isFrozen || !isDeepStrictEqual(data, current.data));

  return isUnfrozen
    ? [
        {
          reason: "FieldValueForbidden",
          field: "data",
          message: "Forbidden: field is immutable when `immutable` is set",
        },
      ]
    : [];
};

/** Refuses what no such object may be, or what the current one may not become. */
export const validate = (resource: Resource, object: StoredObject, current?: StoredObject) => {
  // The status is emptied so that its required fields aren't demanded. That can itself be noted as
  // a wrong type, which doesn't matter here, as only the missing fields are read.
  const causes: Cause[] = examineObject(resource, {
    ...object,
    status: undefined,
  }).findings.missing.map((field) => ({
    reason: "FieldValueRequired",
    field,
    message: "Required value",
  }));

  // A new object has no current one, and so may have any value in the fields fixed later.
  if (current) {
    for (const path of immutable[resource.collection] ?? []) {
      if (!isDeepStrictEqual(getValue(object, path), getValue(current, path))) {
        causes.push({
          reason: "FieldValueInvalid",
          field: path,
          message: `Invalid value: ${JSON.stringify(getValue(object, path))}: field is immutable`,
        });
      }
    }

    if (
      resource.collection === "/pods" &&
      !isDeepStrictEqual(getFixedSpec(object), getFixedSpec(current))
    ) {
      causes.push({
        reason: "FieldValueForbidden",
        field: "spec",
        message:
          "Forbidden: pod updates may not change fields other than `spec.containers[*].image`,`spec.initContainers[*].image`,`spec.activeDeadlineSeconds`,`spec.tolerations` (only additions to existing tolerations),`spec.terminationGracePeriodSeconds` (allow it to be set to 1 if it was previously negative)",
      });
    }
  }

  causes.push(...getRuleBreaks(resource, object, current));

  // Causes are gathered up to here, so that one refusal names them all.
  if (causes.length > 0) {
    throw invalid(resource, object.metadata.name, causes);
  }
};
