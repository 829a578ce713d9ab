/*
 * Carries a deletion on to the objects that depend on the deleted one. The returned function takes
 * one change of the store: for an object that still exists it does the next step that its
 * finalizers or its being a namespace ask for, and for one that is gone it removes the dependents.
 * A call does only what is possible at that moment, so a deletion that has to wait needs further
 * calls for the same object.
 */
import type { Change, StoredObject } from "../store.ts";
import type { Dependent, Life } from "./life.ts";

const withoutFinalizer = (object: StoredObject, finalizer: string): StoredObject => ({
  ...object,
  metadata: {
    ...object.metadata,
    finalizers: object.metadata.finalizers?.filter((one) => one !== finalizer) ?? [],
  },
});

/** Removes what belongs to deleted objects, and objects that waited for it. */
export const createDeletion = (life: Life) => {
  const { store, getDependents, remove, change } = life;

  // An object with several owners stays until the last one is gone.
  const letGo = ({ collection, object }: Dependent, uid: string) => {
    change(collection, object, (current) => ({
      ...current,
      metadata: {
        ...current.metadata,
        ownerReferences:
          current.metadata.ownerReferences?.filter((reference) => reference.uid !== uid) ?? [],
      },
    }));
  };

  const removeDependent = (dependent: Dependent, uid: string, propagationPolicy: string) => {
    const { collection, object } = dependent;

    // With owners A and B, the end of A only drops the reference to A; the end of B then removes
    // the object.
    if (object.metadata.ownerReferences?.some((reference) => reference.uid !== uid)) {
      letGo(dependent, uid);
    } else {
      remove(collection, object, { propagationPolicy });
    }
  };

  const emptyNamespace = (namespace: StoredObject) => {
    const { name } = namespace.metadata;
    const left = store
      .getCollectionNames()
      .flatMap((collection) =>
        store.list(collection, name).map((object) => ({ collection, object })),
      );

    for (const { collection, object } of left) {
      remove(collection, object);
    }

    // The list was made before the removals, so the namespace goes only in a call that found it
    // empty from the start.
    if (left.length === 0) {
      store.remove("/namespaces", namespace);
    }
  };

  const continueDeletion = ({ collection, object }: Dependent) => {
    const { uid, finalizers = [], deletionTimestamp } = object.metadata;

    // Finalizers have no effect until the object is marked for deletion.
    if (!deletionTimestamp) {
      return;
    }

    // The references are dropped before the finalizer. Otherwise the object could go while
    // dependents still name it, and they would be removed with it.
    if (finalizers.includes("orphan")) {
      for (const dependent of getDependents(object)) {
        letGo(dependent, uid);
      }

      change(collection, object, (current) => withoutFinalizer(current, "orphan"));
    } else if (finalizers.includes("foregroundDeletion")) {
      const dependents = getDependents(object);

      for (const dependent of dependents) {
        // A dependent with dependents of its own is deleted in the foreground too, so that the
        // order from the leaves up holds at every level.
        const hasDependents = getDependents(dependent.object).length > 0;
        removeDependent(dependent, uid, hasDependents ? "Foreground" : "Background");
      }

      // The finalizer stays on as long as the call found dependents, even if it has just removed
      // them.
      if (dependents.length === 0) {
        change(collection, object, (current) => withoutFinalizer(current, "foregroundDeletion"));
      }
    } else if (collection === "/namespaces") {
      emptyNamespace(object);
    }
  };

  return ({ type, collection, object }: Change) => {
    if (type !== "DELETED") {
      continueDeletion({ collection, object });

      return;
    }

    // The owner is gone here, so whatever still refers to it follows, unless it has another owner.
    for (const dependent of getDependents(object)) {
      removeDependent(dependent, object.metadata.uid, "Background");
    }
  };
};
