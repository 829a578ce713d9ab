/*
 * Holds the rules an API server applies when objects are created, updated and deleted, on top of a
 * store that just keeps them. A sent object is checked against its resource, given the metadata
 * that the server owns, fitted to the schema, filled with defaults and validated, in this order,
 * before it is written. Deletion either removes an object at once or marks it with a deletion
 * time; write finishes the job when a later update takes away the last finalizer. Violations are
 * thrown as refusals. The functions keep no state of their own besides the store.
 */
import { randomUUID } from "node:crypto";
import { addDefaults } from "./defaults.ts";
import { getApiVersion, type Resource } from "./kinds.ts";
import { generateName } from "./name-endings.ts";
import { isSame } from "./patches.ts";
import { badRequest, conflict, invalid, notFound, Refusal } from "./refusal.ts";
import type { Metadata, Store, StoredObject } from "./store.ts";
import { type FieldValidation, fitToSchema, validate } from "./validation.ts";

/** An object as somebody sends it. */
export type SentObject = {
  readonly kind?: string;
  readonly apiVersion?: string;
  readonly metadata?: Partial<Metadata> & { readonly generateName?: string };
  // biome-ignore lint/suspicious/noExplicitAny: objects are as different as their kinds
  readonly [key: string]: any;
};

export type DeleteOptions = {
  readonly propagationPolicy?: "Background" | "Foreground" | "Orphan";
  /**
   * Only pods heed this; for other objects the grace period is 0.
   */
  readonly gracePeriodSeconds?: number;
  /**
   * Each is compared with the current object only where it is given, and a mismatch is a conflict.
   */
  readonly preconditions?: { readonly uid?: string; readonly resourceVersion?: string };
};

export type WriteOptions = {
  /** "status" where only that is written. */
  readonly part?: string | undefined;
  /**
   * Runs the same checks and answers the resulting object, but writes nothing.
   */
  readonly isDryRun?: boolean;
  readonly fieldValidation?: FieldValidation;
};

/**
 * Labels joined by single dots: "a.b-1" matches, "a..b", "-a" and "A" don't.
 */
const subdomain = /^[a-z0-9]([-a-z0-9]*[a-z0-9])?(\.[a-z0-9]([-a-z0-9]*[a-z0-9])?)*$/;
const label = /^[a-z0-9]([-a-z0-9]*[a-z0-9])?$/;

const checkName = (resource: Resource, name: string) => {
  // Names in this group may hold characters that other names may not, such as the colon in
  // "system:node", and have no length limit here.
  const isPathSegment = resource.group === "rbac.authorization.k8s.io";
  const isLabel = ["/namespaces", "/services"].includes(resource.collection);
  const isValid = isPathSegment
    ? !/[/%]/.test(name) && name !== "." && name !== ".."
    : name.length <= (isLabel ? 63 : 253) && (isLabel ? label : subdomain).test(name);

  if (!isValid) {
    const rule = isPathSegment
      ? `may not contain '/' or '%'`
      : isLabel
        ? "a lowercase RFC 1123 label must consist of lower case alphanumeric characters or '-', and must start and end with an alphanumeric character (e.g. 'my-name',  or '123-abc', regex used for validation is '[a-z0-9]([-a-z0-9]*[a-z0-9])?')"
        : "a lowercase RFC 1123 subdomain must consist of lower case alphanumeric characters, '-' or '.', and must start and end with an alphanumeric character (e.g. 'example.com', regex used for validation is '[a-z0-9]([-a-z0-9]*[a-z0-9])?(\\.[a-z0-9]([-a-z0-9]*[a-z0-9])?)*')";

    throw invalid(resource, name, [
      {
        reason: "FieldValueInvalid",
        field: "metadata.name",
        message: `Invalid value: ${JSON.stringify(name)}: ${rule}`,
      },
    ]);
  }
};

/**
 * The first 19 characters end with the seconds, so the milliseconds are cut off and the "Z" is put
 * back.
 */
export const getNow = () => `${new Date().toISOString().slice(0, 19)}Z`;

// Config maps and the like have no generation: nothing acts on them.
const hasGeneration = ({ subresources, isCustom }: Resource) =>
  isCustom || subresources.includes("status");

/**
 * Used to compare two versions of an object by what counts for its generation.
 */
const withoutMetadataAndStatus = ({ metadata: _, status: __, ...rest }: StoredObject) => rest;

/** The rules by which objects are created, changed and deleted. */
export const createObjects = (store: Store) => {
  const get = (resource: Resource, namespace: string | undefined, name: string): StoredObject => {
    const object = store.get(resource.collection, namespace, name);

    if (!object) {
      throw notFound(resource, name);
    }

    return object;
  };

  // A sender may leave out the kind or the version; only one that is given has to match the
  // resource.
  const checkKind = (resource: Resource, { kind, apiVersion }: SentObject) => {
    const expected = getApiVersion(resource);

    if ((kind && kind !== resource.kind) || (apiVersion && apiVersion !== expected)) {
      throw badRequest(
        `${kind} in version "${apiVersion}" cannot be handled as a ${resource.kind}: the API version in the data (${apiVersion}) does not match the expected API version (${expected})`,
      );
    }
  };

  // Callers spread this after the sent metadata, so a sender can't choose the uid, the creation
  // time or the first generation.
  const createMetadata = (resource: Resource) => ({
    uid: randomUUID(),
    resourceVersion: "",
    ...(hasGeneration(resource) && { generation: 1 }),
    creationTimestamp: getNow(),
  });

  /** Writes an object that has changed, unless only its finalizers kept it from being deleted. */
  const write = (resource: Resource, current: StoredObject, changed: StoredObject) => {
    // An unchanged object isn't written at all, so nothing new reaches the store when a reconciler
    // or client repeats itself.
    if (isSame(changed, current)) {
      return current;
    }

    const written = store.write(resource.collection, changed);
    const { deletionTimestamp, finalizers = [] } = written.metadata;
    // Pods and namespaces stay in the store even without finalizers, since their end takes more
    // than the finalizers: a pod has its grace period, a namespace its content.
    const isLeftToOthers = ["/pods", "/namespaces"].includes(resource.collection);

    if (deletionTimestamp && finalizers.length === 0 && !isLeftToOthers) {
      store.remove(resource.collection, written);
    }

    return written;
  };

  return {
    get,
    write,
    createMetadata,
    create: (
      resource: Resource,
      namespace: string | undefined,
      sent: SentObject,
      { isDryRun = false, fieldValidation = "Warn" }: WriteOptions = {},
    ): StoredObject => {
      checkKind(resource, sent);
      const { kind: _, apiVersion: __, metadata = {}, ...rest } = sent;

      if (metadata.namespace && metadata.namespace !== namespace) {
        throw badRequest(
          `the namespace of the provided object does not match the namespace sent on the request`,
        );
      }

      // An empty name counts as none, so generateName is used then. A given name wins over it.
      const name =
        metadata.name ||
        (metadata.generateName &&
          generateName(store, resource.collection, namespace, metadata.generateName));

      if (!name) {
        throw invalid(resource, "", [
          {
            reason: "FieldValueRequired",
            field: "metadata.name",
            message: "Required value: name or generateName is required",
          },
        ]);
      }

      // Comes after the name is generated, so a bad generateName is refused as well.
      checkName(resource, name);

      if (namespace) {
        // Throws where the namespace doesn't exist, so nothing can be created in one that is
        // missing. The partial resource holds just what the lookup and its refusal are given to
        // work with.
        const { metadata: ofNamespace } = get(
          { plural: "namespaces", group: "", collection: "/namespaces" } as Resource,
          undefined,
          namespace,
        );

        if (ofNamespace.deletionTimestamp) {
          throw new Refusal(
            403,
            "Forbidden",
            `${resource.plural} "${name}" is forbidden: unable to create new content in namespace ${namespace} because it is being terminated`,
            { name, kind: resource.plural },
          );
        }
      }

      // Checked after the namespace, so in one that is being terminated even a name that is taken
      // answers "Forbidden".
      if (store.get(resource.collection, namespace, name)) {
        throw new Refusal(
          409,
          "AlreadyExists",
          `${resource.plural}${resource.group && `.${resource.group}`} "${name}" already exists`,
          { name, ...(resource.group && { group: resource.group }), kind: resource.plural },
        );
      }

      // Where the status is a subresource, a status sent at creation is dropped; it can be set
      // only by a write of that part. Other kinds keep theirs.
      const { status: ___, ...withoutStatus } = rest;
      const sentObject = {
        metadata: {
          ...metadata,
          name,
          ...(namespace && { namespace }),
          ...createMetadata(resource),
        },
        ...(resource.subresources.includes("status") ? withoutStatus : rest),
      };
      // Defaults are added before validation, so that the rules see the object as it would be
      // stored.
      const object = addDefaults(
        resource.collection,
        fitToSchema(resource, sentObject, fieldValidation),
      );
      validate(resource, object);

      return isDryRun ? object : store.write(resource.collection, object);
    },
    /** Puts an object in the place of the current one. */
    update: (
      resource: Resource,
      current: StoredObject,
      sent: SentObject,
      { part, isDryRun = false, fieldValidation = "Warn" }: WriteOptions = {},
    ): StoredObject => {
      checkKind(resource, sent);
      const { kind: _, apiVersion: __, metadata = {}, ...rest } = sent;
      const { name, namespace, uid, resourceVersion, creationTimestamp } = current.metadata;

      // The name has to be repeated in the object, while a missing namespace is taken to be the
      // current one.
      if (metadata.name !== name || (metadata.namespace || namespace) !== namespace) {
        throw badRequest(
          `the name of the object (${metadata.name}) does not match the name on the URL (${name})`,
        );
      }

      // Protects against overwriting a change that the sender hasn't seen. Without a version in
      // the sent object this check is skipped, and the last write wins.
      if (metadata.resourceVersion && metadata.resourceVersion !== resourceVersion) {
        throw conflict(
          resource,
          name,
          "the object has been modified; please apply your changes to the latest version and try again",
        );
      }

      // Catches an object that was deleted and made again under the same name since the sender
      // read it.
      if (metadata.uid && metadata.uid !== uid) {
        throw conflict(
          resource,
          name,
          `Precondition failed: UID in precondition: ${metadata.uid}, UID in object meta: ${uid}`,
        );
      }

      const hasStatus = resource.subresources.includes("status");
      const { generation, deletionTimestamp, deletionGracePeriodSeconds } = current.metadata;
      // A write of the status takes everything else but the metadata from the current object. An
      // ordinary write does the reverse and keeps the current status, whatever was sent.
      const content =
        part === "status"
          ? { ...current, status: rest.status }
          : { ...rest, ...(hasStatus && current.status && { status: current.status }) };
      // Labels, annotations and finalizers come from the sender, which is how a finalizer gets
      // removed. The fields after them are the server's and are put back from the current object,
      // so a deletion that has begun can't be undone by an update.
      const sentObject = {
        ...content,
        metadata: {
          ...metadata,
          name,
          ...(namespace && { namespace }),
          uid,
          resourceVersion,
          creationTimestamp,
          ...(generation !== undefined && { generation }),
          ...(deletionTimestamp && { deletionTimestamp }),
          ...(deletionGracePeriodSeconds !== undefined && { deletionGracePeriodSeconds }),
        },
      };
      const updated = addDefaults(
        resource.collection,
        fitToSchema(resource, sentObject, fieldValidation),
        current,
      );
      validate(resource, updated, current);

      // Only a change outside the metadata and the status raises the generation, say from 4 to 5.
      // New labels or a status update leave it alone, so a controller can compare it with
      // observedGeneration. Kinds without a generation don't gain one.
      const isNewGeneration =
        generation !== undefined &&
        !isSame(
          { ...withoutMetadataAndStatus(updated), metadata: {} },
          { ...withoutMetadataAndStatus(current), metadata: {} },
        );
      const object = isNewGeneration
        ? { ...updated, metadata: { ...updated.metadata, generation: generation + 1 } }
        : updated;

      // Goes through write and not straight to the store, because this update may have removed the
      // last finalizer of an object marked for deletion.
      return isDryRun ? object : write(resource, current, object);
    },
    /** Answers the object where it stays for a while, as it then is. */
    remove: (
      resource: Resource,
      current: StoredObject,
      { propagationPolicy, gracePeriodSeconds, preconditions = {} }: DeleteOptions,
    ): StoredObject | undefined => {
      const { name, uid, resourceVersion, finalizers = [] } = current.metadata;

      if (preconditions.uid && preconditions.uid !== uid) {
        throw conflict(
          resource,
          name,
          `Precondition failed: UID in precondition: ${preconditions.uid}, UID in object meta: ${uid}`,
        );
      }

      if (preconditions.resourceVersion && preconditions.resourceVersion !== resourceVersion) {
        throw conflict(
          resource,
          name,
          `Precondition failed: ResourceVersion in precondition: ${preconditions.resourceVersion}, ResourceVersion in object meta: ${resourceVersion}`,
        );
      }

      const isPod = resource.collection === "/pods";
      // An explicit 0 is kept by the ?? and means at once. Otherwise the pod's own period applies,
      // and 30 seconds where it has none.
      const grace = isPod
        ? (gracePeriodSeconds ?? current.spec?.terminationGracePeriodSeconds ?? 30)
        : 0;
      // Foreground and orphan deletion are recorded as finalizers, so the object stays until
      // somebody has dealt with its dependents and removed them.
      const staysFor = [
        ...finalizers,
        ...(propagationPolicy === "Foreground" ? ["foregroundDeletion"] : []),
        ...(propagationPolicy === "Orphan" ? ["orphan"] : []),
      ];
      // A pod that isn't on a node yet has nothing to shut down and goes at once, as does one with
      // a grace period of 0, unless finalizers hold it.
      const isLeftToOthers =
        staysFor.length > 0 ||
        resource.collection === "/namespaces" ||
        (isPod && grace > 0 && current.spec?.nodeName);

      if (!isLeftToOthers) {
        store.remove(resource.collection, current);

        return undefined;
      }

      // A second deletion keeps the first deletion time but takes over the new grace period. The
      // Set keeps a repeated foreground deletion from listing its finalizer twice. For a namespace
      // the whole status is replaced.
      return store.write(resource.collection, {
        ...current,
        ...(resource.collection === "/namespaces" && { status: { phase: "Terminating" } }),
        metadata: {
          ...current.metadata,
          ...(staysFor.length > 0 && { finalizers: [...new Set(staysFor)] }),
          deletionTimestamp: current.metadata.deletionTimestamp ?? getNow(),
          deletionGracePeriodSeconds: grace,
        },
      });
    },
  };
};

export type Objects = ReturnType<typeof createObjects>;
