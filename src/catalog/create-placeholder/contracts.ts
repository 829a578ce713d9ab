/*
 * Makes and recognises the leaf entity that stands below a parent while the user creates something
 * in it. Its uid is derived from that of the parent, so making it again for the same parent gives
 * the same entity id, and its phase tells whether the name is still awaited or the creation is
 * running.
 */
import { getNameBasedUuid } from "#core/utilities/texts/name-based-uuid.ts";
import { type Entity, type EntityKind, entityApiVersion } from "#kube/entities/contracts.ts";

/** The row in which the user names a new child of a folder. */
export const createPlaceholderEntityKind = "CreatePlaceholder";

type CreatePlaceholderSpec = { readonly parent: EntityKind };

/**
 * Part of every derived uid: another value here would give all placeholders other uids.
 */
const namespace = "b672061d-0456-4b71-8ca5-c1f7890f9f72";

/** There is one for each parent. */
export const createCreatePlaceholderEntity = (
  { apiVersion, kind, metadata }: Entity,
  creating: boolean,
): Entity<CreatePlaceholderSpec> => ({
  apiVersion: entityApiVersion,
  kind: createPlaceholderEntityKind,
  subKind: "leaf",
  metadata: {
    id: "create-placeholder",
    name: "Create Placeholder",
    parentId: metadata.uid,
    sourceId: "",
    uid: getNameBasedUuid(metadata.uid, namespace),
    labels: {},
  },
  spec: { parent: { kind, apiVersion } },
  status: { phase: creating ? "creating" : "user-input", reason: "" },
});

/**
 * Looks at the kind alone. The spec is taken on trust from the type, not checked.
 */
export const isCreatePlaceholderEntity = (
  entity: EntityKind,
): entity is Entity<CreatePlaceholderSpec> & { readonly spec: CreatePlaceholderSpec } =>
  entity.kind === createPlaceholderEntityKind;
