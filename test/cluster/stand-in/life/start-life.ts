/*
 * Connects the store with all that reacts to it. Changes are gathered by object, and one `look`
 * handles the whole batch: it passes each change on to deletion and pods, collects what else is
 * affected, then reconciles each of those objects once. What reconcilers write comes back as new
 * changes for the next look. Cron jobs are also visited every second, and the returned function
 * ends it all.
 */
import type { Kinds } from "../kinds.ts";
import type { Objects } from "../objects.ts";
import type { Change, Store } from "../store.ts";
import { createDeletion } from "./deletion.ts";
import { createLife, type Dependent } from "./life.ts";
import { createPods } from "./pods.ts";
import { createSelections } from "./selections.ts";
import { createSurroundings } from "./surroundings.ts";
import { createWorkloads } from "./workloads.ts";

/** Lets pods run, and everything else follow what changes. */
export const startLife = (store: Store, kinds: Kinds, objects: Objects, certificate: string) => {
  const life = createLife(store, kinds, objects, certificate);
  const continueDeletion = createDeletion(life);
  const runPod = createPods(life);
  const reconcilers = {
    ...createWorkloads(life),
    ...createSelections(life),
    ...createSurroundings(life),
  };
  let changes = new Map<string, Change>();

  /** Looks once at each object that has changed lately, and at what depends on it. */
  const look = () => {
    const current = changes;
    const affected = new Map<string, Dependent>();
    // Replaced before anything below writes. Changes made during this look land in the new map,
    // whose first entry schedules the next look.
    changes = new Map();

    // Keyed by uid, so a service that ten changed pods lead to is reconciled once.
    const affect = (collection: string, object: Dependent["object"] | undefined) => {
      if (object) {
        affected.set(object.metadata.uid, { collection, object });
      }
    };

    const affectAll = (collection: string, namespace?: string) => {
      for (const object of store.list(collection, namespace)) {
        affect(collection, object);
      }
    };

    for (const change of current.values()) {
      const { type, collection, object } = change;
      const owner = life.getOwner(object);
      continueDeletion(change);

      if (type !== "DELETED") {
        affect(collection, object);
      }

      if (owner) {
        affect(owner.collection, owner.object);
      }

      if (collection === "/pods") {
        // Not awaited, since it may last as long as the pod lives.
        runPod(change);
      }
    }

    const getNamespaces = (isWanted: (change: Change) => boolean) =>
      new Set(
        current.values().flatMap((change) => {
          const { namespace } = change.object.metadata;

          return namespace && isWanted(change) ? [namespace] : [];
        }),
      );

    // Services and budgets find pods by labels and do not own them, so `getOwner` does not lead
    // there. All of the namespace are visited instead.
    for (const namespace of getNamespaces(({ collection }) => collection === "/pods")) {
      affectAll("/services", namespace);
      affectAll("policy/poddisruptionbudgets", namespace);
    }

    // A namespace that is being deleted gets another chance to finish whenever something in it is
    // gone.
    for (const namespace of getNamespaces(({ type }) => type === "DELETED")) {
      affect("/namespaces", store.get("/namespaces", undefined, namespace));
    }

    if (current.values().some(({ collection }) => collection === "/nodes")) {
      affectAll("apps/daemonsets");
    }

    // Volumes refer to their claim by `claimRef` and not as an owner, so they have to be visited
    // separately once a claim is gone.
    if (
      current
        .values()
        .some(
          ({ collection, type }) => collection === "/persistentvolumeclaims" && type === "DELETED",
        )
    ) {
      affectAll("/persistentvolumes");
    }

    for (const { collection, object } of affected.values()) {
      // Reconcilers earlier in this loop may have changed or removed the object, so the collected
      // copy can be old.
      const latest = life.refresh(collection, object);

      // What is being deleted is no longer reconciled, or it might create again what the deletion
      // takes away.
      if (latest?.metadata.deletionTimestamp) {
        continueDeletion({ type: "MODIFIED", collection, object: latest, version: 0 });
      } else if (latest) {
        reconcilers[collection]?.(latest);
      }
    }
  };

  store.onChange((change) => {
    const { uid } = change.object.metadata;

    // Only the first change of a batch schedules a look; later ones find the map filled and join
    // it.
    if (changes.size === 0 && !life.isOver()) {
      setImmediate(look);
    }

    // Who was created and changed at once is new all the same.
    const isNew = changes.get(uid)?.type === "ADDED" && change.type === "MODIFIED";
    // `runPod` starts containers only on "ADDED", so a pod whose creation was overwritten by a
    // later change would never run.
    changes.set(uid, isNew ? { ...change, type: "ADDED" } : change);
  });

  // A schedule falls due by time alone, without any change in the store that would cause a look.
  const keepTime = async () => {
    while (await life.wait(1_000)) {
      for (const cronJob of store.list("batch/cronjobs")) {
        reconcilers["batch/cronjobs"]?.(cronJob);
      }
    }
  };
  keepTime();

  return life.end;
};
