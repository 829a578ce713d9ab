/*
 * Turns what features contribute into a tree of branches, beginning at `rootEntity`. A branch
 * finds the sources for its entity's kind, completes what they give into full entities, and makes
 * a branch for each uid among them, which does the same one level down. Sources marked
 * `onlyWhileWatched` are not asked from here: the tree reads their latest answers from the store
 * in `latest-children.ts`. All of it is MobX computeds, so a level is worked out when somebody
 * reads it, and a late source, declaration or status finds its way in by itself.
 */
import { comparer, computed, type IComputedValue } from "mobx";
import { make } from "#core/container/injectable.ts";
import {
  computedInjectManyInjectionToken,
  computedInjectManyWithMetaInjectionToken,
} from "#core/container/reactive/computed-inject-many.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { asReactive, type Reactive } from "#core/utilities/reactive/reactive.ts";
import {
  type ContributedEntity,
  createStableUidFrom,
  type Entity,
  type EntityKind,
  type EntitySource,
  entityDeclarationInjectionToken,
  entitySourceInjectionToken,
  entityStatusSourceInjectionToken,
  matchingRegistrationFor,
  rootEntity,
  toKindKey,
} from "../contracts.ts";
import { latestChildrenInjectable } from "./latest-children.ts";

/** An entity as it is now, and what lies below it. */
export type Branch = {
  readonly entity: IComputedValue<Entity>;
  readonly children: IComputedValue<readonly Branch[]>;
};

/**
 * The id becomes part of the uid of what the source gives and of the key of its kept answers, so a
 * changed id makes new entities of the same children.
 */
export type NamedSource = { readonly id: string; readonly source: EntitySource };

export const entitySourcesInjectable = make("entity-sources", (di) => {
  const registeredSources = di.inject(computedInjectManyWithMetaInjectionToken)(
    entitySourceInjectionToken,
  );

  return computed(() =>
    registeredSources.get().flatMap(({ instance, meta }): NamedSource[] => {
      // A promised source is read reactively: as long as that gives nothing the source is left
      // out, and this list is computed again once it is there.
      const source = instance instanceof Promise ? asReactive(instance).get() : instance;

      return source ? [{ id: source.id ?? meta.id, source }] : [];
    }),
  );
});

/** The whole catalog, computed from what features contribute. */
export const entityTreeInjectable = make("entity-tree", (di): Branch => {
  const logWarning = di.inject(logWarningInjectionToken);
  const computedInjectMany = di.inject(computedInjectManyInjectionToken);
  const statusSources = computedInjectMany(entityStatusSourceInjectionToken);
  const complete = di.inject(completeEntityInjectable);

  const sources = di.inject(entitySourcesInjectable);

  /** What one feature contributes must not take the rest of the tree with it. */
  const readOr = <Value>(fallback: Value, what: string, read: () => Value): Value => {
    try {
      return read();
    } catch (error) {
      logWarning(`[CATALOG]: ${what} failed: ${formatUnknownError(error)}`);

      return fallback;
    }
  };

  // Gives the completed children of one source by uid. A source that throws, when asked or when
  // read, counts as one without children.
  const getChildren = ({ id, source }: NamedSource, parent: IComputedValue<Entity>) => {
    const what = `The entity source "${id}"`;
    const children = readOr<Reactive<readonly ContributedEntity[]> | undefined>(
      undefined,
      what,
      () =>
        source.onlyWhileWatched
          ? computed(() => di.inject(latestChildrenInjectable).read(id, parent.get().metadata.uid))
          : source.watchChildrenFor({ entity: parent }),
    );

    // The parent's uid is read in here, so the children are completed again if it changes. Two
    // children with the same id from this source get the same uid, and the first one stays.
    return computed(() => {
      const { uid } = parent.get().metadata;
      const contributed = readOr([], what, () => children?.get() ?? []);
      const completed = new Map<string, Entity>();

      for (const child of contributed) {
        const entity = complete(child, id, uid);

        if (entity && !completed.has(entity.metadata.uid)) {
          completed.set(entity.metadata.uid, entity);
        }
      }

      return completed;
    });
  };

  const createBranch = (given: IComputedValue<Entity>): Branch => {
    // Kept apart from `entity`, so that a new status value does not make the status source be
    // asked again; that takes a change of the entity or of the status sources. The first source
    // for the kind wins.
    const status = computed(() => {
      const { metadata, ...kind } = given.get();

      return statusSources
        .get()
        .find(({ forEntityKind }) => isSameKind(forEntityKind, kind))
        ?.watchForEntityStatus(metadata.id);
    });

    // A status from a status source replaces the contributed one. Because of the structural
    // comparison, an equal entity in a new object tells nobody, and readers keep the object they
    // had.
    const entity = computed(
      () => {
        const current = given.get();
        const currentStatus = readOr(undefined, `The status source of ${toKindKey(current)}`, () =>
          status.get()?.get(),
        );

        return currentStatus ? { ...current, status: currentStatus } : current;
      },
      { equals: comparer.structural },
    );

    // Holds the list of each source between runs of `children`. Without it each run would call
    // `watchChildrenFor` anew and lose what the old list was following.
    const childrenBySource = new WeakMap<
      EntitySource,
      IComputedValue<ReadonlyMap<string, Entity>>
    >();
    // The branches of the last run. Reusing them by uid keeps their identity, and with it the
    // lists and the whole subtree below them.
    let branches = new Map<string, Branch>();

    const children = computed(
      () => {
        const kind = entity.get();
        const current = new Map<string, Branch>();

        for (const named of sources.get()) {
          if (!isSameKind(named.source.forParentEntityKind, kind)) {
            continue;
          }

          const list = getOrInsertWith(childrenBySource, named.source, () =>
            getChildren(named, entity),
          );

          for (const [uid, child] of list.get()) {
            if (!current.has(uid)) {
              // If two sources give the same uid, the earlier source wins. A known uid keeps its
              // branch, whose entity follows the list by itself, so `child` serves merely as the
              // first value of a new one.
              current.set(uid, branches.get(uid) ?? createBranch(followInList(list, uid, child)));
            }
          }
        }

        // Replaced and not added to, so a removed uid is forgotten and gets a new branch should it
        // return.
        branches = current;

        return [...current.values()];
      },
      { equals: comparer.shallow },
    );

    return { entity, children };
  };

  return createBranch(computed(() => rootEntity));
});

/**
 * Both parts must match: the same `kind` under another `apiVersion` is another kind.
 */
export const isSameKind = (left: EntityKind, right: EntityKind) =>
  left.kind === right.kind && left.apiVersion === right.apiVersion;

/** Whoever still holds a removed entity sees it as it was last. */
const followInList = (
  list: IComputedValue<ReadonlyMap<string, Entity>>,
  uid: string,
  first: Entity,
): IComputedValue<Entity> => {
  let latest = first;

  return computed(() => {
    latest = list.get().get(uid) ?? latest;

    return latest;
  });
};

/** Gives nothing for what can't be in the catalog, and says so once. */
export const completeEntityInjectable = make("complete-entity", (di) => {
  const logWarning = di.inject(logWarningInjectionToken);
  const declarations = di.inject(computedInjectManyInjectionToken)(entityDeclarationInjectionToken);
  // Messages are compared by their text. Fifty entities of one undeclared kind give one warning,
  // as it names the kind alone, while refused specs give one for each id and error.
  const warned = new Set<string>();

  const warnOnce = (message: string) => {
    if (!warned.has(message)) {
      warned.add(message);
      logWarning(message);
    }
  };

  return (
    { metadata, spec, status, ...kind }: ContributedEntity,
    sourceId: string,
    parentId: string,
  ): Entity | undefined => {
    // Runs inside the computed of the caller, so a declaration that comes later brings in the
    // entities that were left out before.
    const declaration = declarations.get().find(matchingRegistrationFor(kind));

    if (!declaration) {
      warnOnce(`[CATALOG]: Left out entities of the kind "${toKindKey(kind)}": nobody declares it`);

      return undefined;
    }

    const validated = declaration.transformAndValidateSpec(spec);

    if (!validated.isOk) {
      warnOnce(
        `[CATALOG]: Left out "${metadata.id}" of the kind "${toKindKey(kind)}": its spec is refused: ${formatUnknownError(validated.error)}`,
      );

      return undefined;
    }

    // Further properties of what was contributed are dropped here. Since the parent is part of the
    // uid, so is the place in the tree. `spec` and `status` are left off altogether when there is
    // none, not set to undefined.
    return {
      apiVersion: kind.apiVersion,
      kind: kind.kind,
      subKind: declaration.subKind,
      metadata: {
        ...metadata,
        uid: createStableUidFrom({ id: metadata.id, sourceId, parentId }),
        parentId,
        sourceId,
        labels: metadata.labels ?? {},
      },
      ...(validated.value === undefined ? {} : { spec: validated.value }),
      ...(status ? { status } : {}),
    };
  };
});
