import type { IComputedValue, IObservableValue } from "mobx";
import type { ZodType } from "zod";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";
import { result } from "#core/utilities/results/result.ts";
import { toValidatingTransformer } from "#core/utilities/values/validation.ts";
import {
  type Entity,
  type EntityDeclaration,
  type EntityKind,
  entityApiVersion,
  entityDeclarationInjectionToken,
} from "#kube/entities/contracts.ts";

// What users can do with the entities of a kind, and how these show. A registration of the kind "*" is for
// all kinds of its version.

type Visibility = {
  readonly isVisible?: MaybeReactive<boolean>;
  readonly isHidden?: MaybeReactive<boolean>;
};

// Clicks

type OnClick = (click: {
  readonly target: Entity;
  /** Keeps the registrations after this one from being called. */
  readonly stopPropagation: () => void;
}) => unknown;

export type EntityClickRegistration = EntityKind & {
  readonly orderNumber?: number;
  readonly onClick: OnClick;
};

export const onEntityClickRegistrationInjectionToken = getInjectionToken<EntityClickRegistration>({
  id: "on-entity-click-registration",
});

export const onEntityDoubleClickRegistrationInjectionToken =
  getInjectionToken<EntityClickRegistration>({ id: "on-entity-double-click-registration" });

export const onEntityMiddleClickRegistrationInjectionToken =
  getInjectionToken<EntityClickRegistration>({ id: "on-entity-middle-click-registration" });

const getClickToken = (id: string) => getInjectionToken<(entity: Entity) => void>({ id });

export const onEntityClickInjectionToken = getClickToken("on-entity-click");
export const onEntityDoubleClickInjectionToken = getClickToken("on-entity-double-click");
export const onEntityMiddleClickInjectionToken = getClickToken("on-entity-middle-click");

export const hasOnEntityDoubleClickRegistrationsInjectionToken = getInjectionToken<
  IComputedValue<boolean>,
  EntityKind
>({ id: "has-on-entity-double-click-registrations" });

// Renaming: one entity at a time

export const onEntityRenameRegistrationInjectionToken = getInjectionToken<
  EntityKind &
    Visibility & {
      /** Tells which can get another name. Without it, all can. */
      readonly canRename?: (entity: Entity) => boolean;
      readonly onRename: (entity: Entity, newName: string) => Promise<unknown>;
    }
>({ id: "on-entity-rename-registration" });

/** The uid of the entity whose name the user is editing. */
export const renamingEntityIdInjectionToken = getInjectionToken<
  IObservableValue<string | undefined>
>({ id: "renaming-entity-id" });

export const canRenameEntityInjectionToken = getInjectionToken<(entity: Entity) => boolean>({
  id: "can-rename-entity",
});

export const startRenamingEntityInjectionToken = getInjectionToken<(entity: Entity) => void>({
  id: "start-renaming-entity",
});

export const closeRenamingEntityInjectionToken = getInjectionToken<() => void>({
  id: "close-renaming-entity",
});

export const onEntityRenameInjectionToken = getInjectionToken<
  (entity: Entity, newName: string) => Promise<void>
>({ id: "on-entity-rename" });

// Creating entities. The kind of a registration is that of the folder that they are created in.

export const onEntityCreateRegistrationInjectionToken = getInjectionToken<
  EntityKind &
    Visibility & {
      readonly tooltip?: string;
      /** Creates at once, without asking the user for a name. */
      readonly disabledNameInput?: boolean;
      readonly onCreate: (parent: Entity, value?: string) => Promise<unknown>;
    }
>({ id: "on-entity-create-Registration" });

export const canCreateEntityInjectionToken = getInjectionToken<(parent: Entity) => boolean>({
  id: "can-create-entity",
});

export const entityNameInputDisabledInjectionToken = getInjectionToken<(parent: Entity) => boolean>(
  { id: "entity-name-input-disabled" },
);

export const entityAddTooltipInjectionToken = getInjectionToken<(parent: Entity) => string>({
  id: "entity-add-tooltip",
});

export const onEntityCreateInjectionToken = getInjectionToken<
  (parent: Entity, kind: EntityKind, value?: string) => Promise<void>
>({ id: "on-entity-create" });

// Names and colours

export const entityDisplayNameRegistrationInjectionToken = getInjectionToken<
  EntityKind & {
    /** Without context, as in a tab, the name also says where the entity is. */
    readonly getDisplayName: (entity: Entity, isContextFree: boolean) => string;
  }
>({ id: "entity-display-name-registration" });

/** By uid. */
export const entityContextFreeDisplayNameInjectionToken = getInjectionToken<
  IComputedValue<string>,
  string
>({ id: "entity-context-free-display-name" });

/** The name that an entity has where its place in the tree can be seen. */
export const entityContextualDisplayNameInjectionToken = getInjectionToken<
  (entity: Entity) => string
>({ id: "entity-contextual-display-name" });

export const entityLineColorRegistrationInjectionToken = getInjectionToken<
  EntityKind & { readonly getColor: (entity: Entity) => string | undefined }
>({ id: "entity-line-color-registration" });

export const entityLineColorInjectionToken = getInjectionToken<
  (entity: Entity | undefined) => string | undefined
>({ id: "entity-line-color" });

// The order of children

export type CompareEntities = (one: Entity, other: Entity) => number;

/** How children stand whose parent has no order of its own for them. */
export const defaultOrderingInjectionToken =
  getServiceInjectionToken<CompareEntities>("default-ordering");

/** The kind is that of the parent. */
export const sortChildrenHandlerRegistrationInjectionToken = getInjectionToken<
  EntityKind & {
    readonly compare: CompareEntities;
    readonly orderNumberOf?: (child: Entity) => number | undefined;
  }
>({ id: "sort-children-registration" });

/**
 * The text that entities of a kind are sorted by, in the place of their name:
 * `entityLabelInjectionToken.for(kind)`
 */
export const entityLabelInjectionToken = getInjectionToken<(entity: Entity) => string>({
  id: "entity-label",
});

/**
 * Compares by numbers, given by the id in the metadata, and then by label. What has no number comes last:
 *
 *     const compare = di.inject(mapComparatorInjectionToken)(new Map([["overview", 0], ["nodes", 1]]));
 */
export const mapComparatorInjectionToken = getInjectionToken<
  (orderNumbers: ReadonlyMap<string, number>) => CompareEntities & {
    readonly orderNumberOf: (entity: Entity) => number | undefined;
  }
>({ id: "map-comparator" });

export const sortChildrenInjectionToken = getInjectionToken<(parent: Entity) => CompareEntities>({
  id: "sort-children",
});

export const orderNumberOfChildInjectionToken =
  getServiceInjectionToken<(parent: Entity) => (child: Entity) => number | undefined>(
    "order-number-of-child",
  );

/** Declares a kind of entities. Those whose spec the schema refuses are left out. */
export const declareEntities = (
  id: string,
  {
    schema,
    ...kind
  }: Pick<EntityDeclaration, "kind" | "subKind" | "orderNumber"> & { readonly schema?: ZodType },
) =>
  getInjectable({
    id,
    injectionToken: entityDeclarationInjectionToken,
    instantiate: () => ({
      apiVersion: entityApiVersion,
      ...kind,
      transformAndValidateSpec: schema ? toValidatingTransformer(schema) : result.ok,
    }),
  });
