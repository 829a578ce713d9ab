/*
 * Gives those who act in the cluster one shared way to read and write it, together with helpers
 * for hashes, statuses and conditions. `createLife` listens to the store and keeps an index from
 * owners to what they own, which `getDependents` reads. `change` and `remove` first fetch the
 * object as it is now and do nothing once it is gone, so callers may hold old copies across waits.
 * `end` sets one flag, which `wait` reports to each loop that sleeps through it.
 */
import { createHash } from "node:crypto";
import { setTimeout as sleep } from "node:timers/promises";
import { addDefaults } from "../defaults.ts";
import { getApiVersion, type Kinds } from "../kinds.ts";
import { toNameEnding } from "../name-endings.ts";
import { getNow, type Objects, type SentObject } from "../objects.ts";
import type { Change, Metadata, Store, StoredObject } from "../store.ts";

// biome-ignore lint/suspicious/noExplicitAny: a status is as different as its kind
export type Status = any;

/** An object together with the collection that it lies in. */
export type Dependent = { readonly collection: string; readonly object: StoredObject };

/**
 * What `report` writes as an event. The `component` also picks the form: "default-scheduler" leads
 * to an event without a count and with an `eventTime`.
 */
export type Incident = {
  readonly reason: string;
  readonly message: string;
  readonly type?: "Normal" | "Warning";
  readonly component: string;
  readonly host?: string | undefined;
  readonly fieldPath?: string;
};

/**
 * `JSON.stringify` calls this for nested values too, so `{b: 1, a: 2}` and `{a: 2, b: 1}` become
 * the same text and get the same hash. Arrays keep their order, so `[1, 2]` and `[2, 1]` differ.
 */
const sortKeys = (_: string, value: Status) =>
  typeof value === "object" && value !== null && !Array.isArray(value)
    ? Object.fromEntries(Object.entries(value).sort(([one], [other]) => (one < other ? -1 : 1)))
    : value;

/** Ten characters that stand for a value, as they end the names of replica sets. */
export const getHash = (value: unknown) =>
  toNameEnding(
    createHash("sha256").update(JSON.stringify(value, sortKeys)).digest().subarray(0, 10),
  );

/** A status as clusters write it: without what is zero. */
export const withoutZeros = (status: Readonly<Record<string, Status>>) =>
  Object.fromEntries(Object.entries(status).filter(([, value]) => value));

/** Conditions with some new ones, which keep their time while they say what they said. */
export const withConditions = (
  conditions: readonly Status[] | undefined,
  ...changed: readonly {
    readonly type: string;
    readonly status: string;
    readonly reason?: string;
  }[]
) => {
  // Without earlier conditions both are empty, and each new condition counts as a transition.
  const [rest, known] = [conditions ?? [], new Map(conditions?.map((one) => [one.type, one]))];
  const now = getNow();

  // Conditions of other types come first, untouched. A changed one replaces its predecessor as a
  // whole, so a reason or message that is not given again disappears.
  return [
    ...rest.filter(({ type }) => !changed.some((one) => one.type === type)),
    ...changed.map((condition) => {
      // Only the status decides about the time: "False" to "False" with another message keeps the
      // old time, "False" to "True" takes the present one.
      const { status, lastTransitionTime } = known.get(condition.type) ?? {};

      return {
        ...condition,
        lastTransitionTime: status === condition.status ? lastTransitionTime : now,
      };
    }),
  ];
};

/** The functions that those who act in a cluster share. */
export const createLife = (
  store: Store,
  kinds: Kinds,
  objects: Objects,
  /** Of the cluster's own authority. */
  certificate: string,
) => {
  // From the uid of an owner to its dependents by their own uid. Names would not do, since an
  // object created again under an old name must not inherit what belonged to the former one.
  const dependents = new Map<string, Map<string, Dependent>>();
  let isOver = false;

  // Takes the object out from under its previous owners before it is put under its present ones. A
  // dropped reference thus leaves the index, and the index holds the newest copy. When the owner
  // stays the same, the object moves to the end of the owner's map, so dependents are in the order
  // of their last change.
  const track = ({ type, collection, object, previous }: Change) => {
    for (const { uid } of previous?.metadata.ownerReferences ?? []) {
      dependents.get(uid)?.delete(object.metadata.uid);
    }

    // A deleted object, or one without owners, yields an empty list here and is not entered again.
    for (const { uid } of (type !== "DELETED" && object.metadata.ownerReferences) || []) {
      dependents
        .getOrInsertComputed(uid, () => new Map())
        .set(object.metadata.uid, { collection, object });
    }
  };
  store.onChange(track);

  const getResource = (collection: string) => {
    const resource = kinds.findByCollection(collection);

    // An unknown collection is a mistake of the caller, so it fails loudly here instead of later
    // on an undefined resource.
    if (!resource) {
      throw new Error(`nobody serves ${collection}`);
    }

    return resource;
  };

  /** The object as it is now, if it is there at all. */
  const refresh = (collection: string, { metadata }: StoredObject) => {
    const current = store.get(collection, metadata.namespace, metadata.name);

    // The same name may belong to a successor by now. Comparing the uid keeps a late write for a
    // deleted pod from landing on the new pod of that name.
    return current?.metadata.uid === metadata.uid ? current : undefined;
  };

  return {
    store,
    certificate,
    refresh,
    // Hands out a fresh array, so a caller can remove dependents while looping over them, although
    // `track` changes the map meanwhile.
    getDependents: (owner: StoredObject, collection?: string): readonly Dependent[] =>
      [...(dependents.get(owner.metadata.uid)?.values() ?? [])].filter(
        (one) => !collection || one.collection === collection,
      ),
    getOwner: ({ metadata }: StoredObject): Dependent | undefined => {
      // Of several owners only the one marked as controller counts. References carry no namespace,
      // so a namespaced owner is sought in that of the dependent.
      const reference = metadata.ownerReferences?.find(({ controller }) => controller);
      const resource = reference && kinds.findByKind(reference.apiVersion, reference.kind);
      const object =
        resource &&
        store.get(
          resource.collection,
          resource.isNamespaced ? metadata.namespace : undefined,
          reference.name,
        );

      return object && { collection: resource.collection, object };
    },
    /** Waits, and tells whether the cluster is still there. */
    wait: async (milliseconds: number) => {
      // An unreferenced timer does not keep the Node process running when nothing else is left to
      // do.
      await sleep(milliseconds, undefined, { ref: false });

      // Read after the sleep, so an end during the wait is noticed. Callers have to stop on false.
      return !isOver;
    },
    create: (collection: string, namespace: string | undefined, sent: SentObject) =>
      objects.create(getResource(collection), namespace, sent),
    /** Creates what belongs to another object. */
    createFor: (
      owner: Dependent,
      collection: string,
      { metadata, ...content }: { readonly metadata: Partial<Metadata> } & Record<string, unknown>,
    ) => {
      const { kind, group, version } = getResource(owner.collection);
      const { name, namespace, uid } = owner.object.metadata;

      // Later spreads win: the caller's metadata overrides the generated fields and the owner's
      // namespace, but not `ownerReferences`, which come last. `controller: true` is what lets
      // `getOwner` find the way back.
      return store.write(
        collection,
        addDefaults(collection, {
          metadata: {
            ...objects.createMetadata(getResource(collection)),
            name: "",
            ...(namespace && { namespace }),
            ...metadata,
            ownerReferences: [
              {
                apiVersion: getApiVersion({ group, version }),
                kind,
                name,
                uid,
                controller: true,
                blockOwnerDeletion: true,
              },
            ],
          },
          ...content,
        }),
      );
    },
    remove: (collection: string, object: StoredObject, options = {}) => {
      const current = refresh(collection, object);

      // An object that is already marked for deletion is not asked to go a second time.
      if (current && !current.metadata.deletionTimestamp) {
        objects.remove(getResource(collection), current, options);
      }
    },
    /** Changes an object that is still there. */
    change: (
      collection: string,
      object: StoredObject,
      getChanged: (current: StoredObject) => StoredObject,
    ): StoredObject | undefined => {
      const current = refresh(collection, object);

      // `getChanged` has to build on the object it is given, not on the caller's older copy, or it
      // would undo what others wrote in between.
      return current && objects.write(getResource(collection), current, getChanged(current));
    },
    /** Tells what happened to an object, in an event. */
    report: (
      { collection, object }: Dependent,
      { reason, message, type = "Normal", component, host, fieldPath }: Incident,
    ) => {
      const { kind, group, version } = getResource(collection);
      // Events need a namespace, so those about objects without one, such as nodes, go to
      // "default".
      const { name, namespace = "default", uid, resourceVersion } = object.metadata;
      // The name depends on what is told, so telling the same again finds the known event. Its
      // count goes from 1 to 2 and `firstTimestamp` stays, while another message makes an event of
      // its own.
      const eventName = `${name}.${getHash([uid, reason, message, fieldPath])}`;
      const known = store.get("/events", namespace, eventName);
      const now = getNow();
      // Its `eventTime` has microseconds, which a `Date` lacks, so three zeros are added:
      // 12:00:00.123Z becomes 12:00:00.123000Z.
      const isOfScheduler = component === "default-scheduler";

      store.write("/events", {
        metadata: known?.metadata ?? {
          ...objects.createMetadata(getResource("/events")),
          name: eventName,
          namespace,
        },
        involvedObject: {
          kind,
          namespace: object.metadata.namespace,
          name,
          uid,
          apiVersion: getApiVersion({ group, version }),
          resourceVersion,
          ...(fieldPath && { fieldPath }),
        },
        reason,
        message,
        source: isOfScheduler ? {} : { component, ...(host && { host }) },
        // The scheduler writes its events in a later form.
        firstTimestamp: isOfScheduler ? null : (known?.firstTimestamp ?? now),
        lastTimestamp: isOfScheduler ? null : now,
        ...(!isOfScheduler && { count: (known?.count ?? 0) + 1 }),
        type,
        eventTime: isOfScheduler ? new Date().toISOString().replace("Z", "000Z") : null,
        reportingComponent: component,
        reportingInstance: host ?? "",
      });
    },
    end: () => {
      // Cancels no timer. Each loop finds out when its current wait is over.
      isOver = true;
    },
    isOver: () => isOver,
  };
};

export type Life = ReturnType<typeof createLife>;
