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
} from "../contracts.ts";

type Children = readonly ContributedEntity[];

const isChild = (value: unknown) =>
  isObject(value) &&
  hasStringProperty(value, "apiVersion") &&
  hasStringProperty(value, "kind") &&
  hasTypedProperty(value, "metadata", isObject) &&
  hasStringProperty(value.metadata, "id") &&
  hasStringProperty(value.metadata, "name");

const none: Children = [];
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

  const keep = async (key: string, children: Children) => {
    if (children.some(isLoadingEntity)) {
      runInAction(() => firstAnswers.set(key, children));

      return;
    }

    const latest = await persisted.promise();

    if (!comparer.structural(latest.get(key), children)) {
      runInAction(() => latest.set(key, children));
    }
  };

  return {
    read: (sourceId: string, parentUid: string): Children => {
      const key = toKey(sourceId, parentUid);

      return persisted.reactive.current()?.get(key) ?? firstAnswers.get(key) ?? none;
    },
    /** Asks a source for the children of a parent until that is ended. */
    follow: (sourceId: string, source: EntitySource, parent: IComputedValue<Entity>): Disposer => {
      const children = source.watchChildrenFor({ entity: parent });
      const { uid } = parent.get().metadata;

      return autorun(() => {
        try {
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
