import type { IComputedValue } from "mobx";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { getComputedChannel, getRequestChannel } from "#core/messaging/contracts.ts";
import type { Loadable } from "#core/utilities/reactive/loadable.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { getNameBasedUuid } from "#core/utilities/texts/name-based-uuid.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

/** The version that all kinds of this application have. */
export const entityApiVersion = "entity.k8sostrel.dev/v1";

export type EntityKind = { readonly apiVersion: string; readonly kind: string };

export type EntityStatus = {
  readonly phase: string;
  readonly reason: string;
  readonly message?: string;
};

/**
 * One place in the catalog, the tree of all clusters, of the folders that hold them and of the pages in
 * them. It is plain data, and the same in main and in every window.
 */
export type Entity<Spec = unknown> = EntityKind & {
  /** Only a folder can have children. */
  readonly subKind: "folder" | "leaf";
  readonly metadata: {
    /** Unique in the whole catalog, and the same after a restart. */
    readonly uid: string;
    /** Unique among the children that one source gives to one parent. */
    readonly id: string;
    readonly name: string;
    /** Only the root has no parent. */
    readonly parentId: string | null;
    readonly sourceId: string;
    readonly labels: Readonly<Record<string, unknown>>;
    readonly isLoading?: boolean;
  };
  readonly spec?: Spec;
  readonly status?: EntityStatus;
};

/** An entity as a source gives it. The catalog adds what depends on its place and its declaration. */
export type ContributedEntity<Spec = unknown> = EntityKind & {
  readonly metadata: {
    readonly id: string;
    readonly name: string;
    readonly labels?: Readonly<Record<string, unknown>>;
    readonly isLoading?: boolean;
  };
  readonly spec?: Spec;
  readonly status?: EntityStatus;
};

/** The children of every entity of one kind. */
export type EntitySource = {
  readonly id?: string;
  readonly forParentEntityKind: EntityKind;
  readonly watchChildrenFor: (parent: {
    /** Follows the parent, its status included. */
    readonly entity: IComputedValue<Entity>;
  }) => Reactive<readonly ContributedEntity[]>;
  /**
   * For what is dear to ask: it is asked only while a window shows the children. Until it gives a whole answer again,
   * and after a restart, the catalog goes on with the latest one.
   */
  readonly onlyWhileWatched?: boolean;
};

export const entitySourceInjectionToken = getInjectionToken<MaybePromise<EntitySource>>({
  id: "entity-source",
});

/** The status of every entity of one kind, by the id in the metadata. */
export const entityStatusSourceInjectionToken = getInjectionToken<{
  readonly forEntityKind: EntityKind;
  readonly watchForEntityStatus: (id: string) => Reactive<EntityStatus>;
}>({ id: "entity-status-source" });

export type EntityDeclaration = {
  readonly apiVersion: string;
  /** "*" declares all kinds of the version. */
  readonly kind: string;
  readonly subKind: "folder" | "leaf";
  /** The place among siblings of other kinds. */
  readonly orderNumber?: number;
  /** Entities whose spec it refuses are left out. */
  readonly transformAndValidateSpec: (spec: unknown) => Result<unknown>;
};

/** The kinds of entities. Main and every window need to know them. */
export const entityDeclarationInjectionToken = getInjectionToken<EntityDeclaration>({
  id: "entity-declaration",
});

/** Called after an entity was deleted: `onEntityDeletedInjectionToken.for(entityApiVersion).for("ClusterSource")`. */
export const onEntityDeletedInjectionToken = getInjectionToken<
  MaybePromise<(entity: Entity) => unknown>
>({ id: "on-entity-deleted" });

export const emitEntityDeletedInjectionToken = getInjectionToken<(entity: Entity) => void>({
  id: "emit-entity-deleted",
});

/** Every entity, each after its parent. */
export const entitiesInjectionToken = getInjectionToken<
  IComputedValue<Loadable<readonly Entity[]>>
>({ id: "entities" });

export const entitiesWithKindInjectionToken = getInjectionToken<
  IComputedValue<readonly Entity[]>,
  EntityKind
>({ id: "entities-with-kind" });

export const getEntitiesInjectionToken = getInjectionToken<
  (kind: EntityKind) => IComputedValue<readonly Entity[]>
>({ id: "get-entities" });

export const requestEntitiesWithKindInjectionToken = getInjectionToken<
  (kind: EntityKind) => Promise<readonly Entity[]>
>({ id: "request-entities-with-kind" });

/** Only in windows. */
export const getEntityInjectionToken = getInjectionToken<
  (uid: string) => IComputedValue<Entity | undefined>
>({ id: "get-entity" });

/** While they are observed, their sources are asked. In a window it is `unansweredChildren` until main has answered. */
export const watchForChildrenOfEntityInjectionToken = getInjectionToken<
  (parentUid: string) => IComputedValue<readonly Entity[]>
>({ id: "watch-for-children-of-entity" });

/** The uids from the root down to the entity. Only in windows, as is the next. */
export const getPathFromRootInjectionToken = getInjectionToken<
  (uid: string) => Promise<readonly string[]>
>({ id: "get-path-from-root" });

export const getCurrentEntityStateInjectionToken = getInjectionToken<() => Promise<unknown>>({
  id: "get-current-entity-state",
});

/** An entity and all below it. It goes on loading while the catalog does not have the entity. */
export const descendantEntitiesInjectionToken = getInjectionToken<
  IComputedValue<Loadable<readonly Entity[]>>,
  string
>({ id: "descendant-entities" });

export const requestDescendantEntitiesInjectionToken = getInjectionToken<
  (uid: string) => Promise<readonly Entity[]>
>({ id: "request-descendant-entities" });

export const entitiesChannel = getComputedChannel<Loadable<readonly Entity[]>>("entities");

export const entitiesWithKindChannel = getComputedChannel<readonly Entity[], string>(
  "entities-with-kind-channel",
);

export const getEntitiesChannel = getComputedChannel<readonly Entity[], string>("get-entities");
export const getEntityChannel = getComputedChannel<Entity | undefined, string>("get-entity");

export const watchForChildrenOfEntityChannel = getComputedChannel<readonly Entity[], string>(
  "watch-for-children-of-entity",
);

export const requestEntitiesWithKindChannel = getRequestChannel<EntityKind, readonly Entity[]>(
  "request-entities-with-kind-channel",
);

export const getPathFromRootChannel = getRequestChannel<string, readonly string[]>(
  "get-path-from-root",
);

export const getCurrentEntityStateChannel = getRequestChannel<void, unknown>(
  "get-current-entity-state",
);

/** The one entity that no source gives. */
export const rootEntity: Entity = {
  apiVersion: entityApiVersion,
  kind: "Root",
  subKind: "folder",
  metadata: {
    id: "root",
    uid: "f8224688-fd8b-4925-820a-ab30e17d88a6",
    parentId: null,
    sourceId: "root",
    name: "root",
    labels: {},
  },
};

/**
 * The uid of an entity. What users keep about the entity is kept under it: another way to make it would lose it
 * all.
 */
export const createStableUidFrom = ({
  id,
  sourceId,
  parentId,
}: {
  readonly id: string;
  readonly sourceId: string;
  readonly parentId: string;
}): string => getNameBasedUuid(id, getNameBasedUuid(sourceId, parentId));

/** Stands for the children of an entity in a window that has no answer yet. */
export const unansweredChildren: readonly Entity[] = [];

export const areChildrenUnanswered = (children: readonly Entity[]): boolean =>
  children === unansweredChildren;

/** Channels take one text. */
export const toKindKey = ({ apiVersion, kind }: EntityKind): string => `${kind}@@@@${apiVersion}`;

const matches = (registered: EntityKind, asked: EntityKind) =>
  registered.apiVersion === asked.apiVersion &&
  (registered.kind === asked.kind || registered.kind === "*");

/** `declarations.find(matchingRegistrationFor(entity))` */
export const matchingRegistrationFor =
  (kind: EntityKind) =>
  (registration: EntityKind): boolean =>
    matches(registration, kind);

export const matchingRegistrationForKind =
  (kind: EntityKind) =>
  (registration: { readonly forKind: EntityKind }): boolean =>
    matches(registration.forKind, kind);

/** `entities.filter(matchingEntitiesFor({ apiVersion, kind: "*" }))` */
export const matchingEntitiesFor =
  (query: EntityKind) =>
  (entity: EntityKind): boolean =>
    matches(query, entity);

export const loadingKind = "Loading";

/** The entity that a source gives while it has no children yet, alone or after those that it knows. */
export const createLoading = (): readonly ContributedEntity[] => [
  {
    apiVersion: entityApiVersion,
    kind: loadingKind,
    metadata: { id: "loading", name: "Loading..." },
  },
];

export const isLoadingEntity = ({ kind }: EntityKind): boolean => kind === loadingKind;

const unknownKind = "Unknown";

/**
 * What a source that is asked `onlyWhileWatched` gives while nobody can say what there is, alone or after those that it
 * knows. The catalog keeps all that it has from earlier answers, and open clusters stay open.
 */
export const createUnknown = (): readonly ContributedEntity[] => [
  { apiVersion: entityApiVersion, kind: unknownKind, metadata: { id: "unknown", name: "" } },
];

export const isUnknownEntity = ({ kind }: EntityKind): boolean => kind === unknownKind;
