/*
 * Keeps the latest children by source and parent, so that they can be shown while their source is
 * not being asked. `follow` watches a source and passes its answers to `keep`, which stores them,
 * and `read` gives them back reactively to the entity tree. Whole answers go to a persisted map,
 * and first answers that still hold placeholders to one in memory.
 */
import { uniqBy } from "es-toolkit";
import { autorun, comparer, type IComputedValue, observable, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty, hasTypedProperty } from "#core/utilities/values/guards.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  type ContributedEntity,
  type Entity,
  type EntitySource,
  isLoadingEntity,
  isUnknownEntity,
} from "../contracts.ts";

type Children = readonly ContributedEntity[];

/**
 * Looks at the persisted children's identity alone. Their spec is validated later, when the tree
 * completes them.
 */
const isChild = (value: unknown) =>
  isObject(value) &&
  hasStringProperty(value, "apiVersion") &&
  hasStringProperty(value, "kind") &&
  hasTypedProperty(value, "metadata", isObject) &&
  hasStringProperty(value.metadata, "id") &&
  hasStringProperty(value.metadata, "name");

/**
 * One shared array, so that repeated empty reads give the same value and computeds see no change.
 */
const none: Children = [];
/** Those that are there already get what is new about them. */
const addTo = (known: Children, added: Children): Children =>
  uniqBy([...added, ...known], ({ metadata }) => metadata.id);

const toKey = (sourceId: string, parentUid: string) => `${sourceId}/${parentUid}`;

/** The latest answers of sources that are asked only while somebody looks. */
export const latestChildrenInjectable = make("latest-children-of-entities", (di) => {
  const logWarning = di.inject(logWarningInjectionToken);
  const persisted = di.inject(getPersistedInjectionToken)(
    ["catalog", "latest-children"],
    observable.map<string, Children>([], { deep: false }),
    (children) => Array.isArray(children) && children.every(isChild),
  );
  // Until a source has answered once, its placeholders are all there is to show.
  const firstAnswers = observable.map<string, Children>([], { deep: false });

  // With a and b kept, the answer "b, loading" is not whole: b is renewed and a stays. The answer
  // "b" is whole, and a goes. An empty answer is whole too and empties the list. If nothing was
  // kept yet, an unfinished answer goes to `firstAnswers` alone.
  const keep = async (key: string, given: Children) => {
    const shown = given.filter((child) => !isUnknownEntity(child));
    const children = shown.filter((child) => !isLoadingEntity(child));
    const isWhole = children.length === given.length;

    if (!isWhole) {
      runInAction(() => firstAnswers.set(key, shown));
    }

    // What was kept is read after the wait, so the answer is merged with the state of that moment.
    const latest = await persisted.promise();
    const before = latest.get(key);
    // Only a whole answer says that something is gone.
    const after = isWhole ? children : before && addTo(before, children);

    if (after && !comparer.structural(before, after)) {
      runInAction(() => latest.set(key, after));
    }
  };

  return {
    read: (sourceId: string, parentUid: string): Children => {
      const key = toKey(sourceId, parentUid);

      // The persisted answer comes first, even an empty one, so placeholders disappear from view
      // once a whole answer was stored.
      return persisted.reactive.current()?.get(key) ?? firstAnswers.get(key) ?? none;
    },
    /** Asks a source for the children of a parent until that is ended. */
    follow: (sourceId: string, source: EntitySource, parent: IComputedValue<Entity>): Disposer => {
      const children = source.watchChildrenFor({ entity: parent });
      const { uid } = parent.get().metadata;

      return autorun(() => {
        try {
          // `children.get()` runs within the autorun and is tracked; what `keep` reads after its
          // wait is not, so storing an answer does not start this again.
          void keep(toKey(sourceId, uid), children.get());
        } catch (error) {
          logWarning(
            `[CATALOG]: The entity source "${sourceId}" failed: ${formatUnknownError(error)}`,
          );
        }
      });
    },
  };
});
