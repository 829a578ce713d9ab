/*
 * Declares the kinds of entities that make up spaces in the catalog: the root and each space as
 * folders, an invitation as a leaf. The schemas describe the specs of spaces and invitations, and
 * a sort handler is registered for the root's kind.
 */
import { z } from "zod";
import {
  declareEntities,
  mapComparatorInjectionToken,
  sortChildrenHandlerRegistrationInjectionToken,
} from "#catalog/entities/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { entityApiVersion } from "#kube/entities/contracts.ts";
import { ostrelSpaceInvitationKind, ostrelSpaceKind, ostrelSpacesRootKind } from "./contracts.ts";

const text = z.string().optional();

export const rootDeclarationInjectable = declareEntities("ostrel-spaces-root-entity-descriptor", {
  kind: ostrelSpacesRootKind,
  subKind: "folder",
  orderNumber: 20,
});

/**
 * `createdAt` is required, as an ISO time with `Z` or an offset such as `+02:00`. `updatedAt` may
 * be absent, but has to have the same form where it is given.
 */
export const spaceDeclarationInjectable = declareEntities(
  "ostrel-spaces-space-entity-declaration",
  {
    kind: ostrelSpaceKind,
    subKind: "folder",
    schema: z.object({
      description: text,
      displayName: text,
      createdAt: z.iso.datetime({ offset: true }),
      updatedAt: z.iso.datetime({ offset: true }).optional(),
      createdById: text,
      website: text,
    }),
  },
);

/**
 * Times are plain optional texts here: an invitation without `createdAt` fits its schema, while a
 * space without it doesn't.
 */
export const invitationDeclarationInjectable = declareEntities(
  "ostrel-spaces-space-invitation-declaration",
  {
    kind: ostrelSpaceInvitationKind,
    subKind: "leaf",
    schema: z.object({
      spaceId: text,
      spaceName: text,
      spaceDescription: text,
      kind: text,
      createdById: text,
      createdAt: text,
      updatedAt: text,
      state: text,
    }),
  },
);

export const sortSpacesInjectable = getInjectable({
  id: "sort-cohesa-children",
  injectionToken: sortChildrenHandlerRegistrationInjectionToken,
  instantiate: (di) => {
    // The comparator carries `orderNumberOf` too, so both fields below rest on this one map.
    const compare = di.inject(mapComparatorInjectionToken)(new Map([["create-placeholder", 0]]));

    return {
      apiVersion: entityApiVersion,
      kind: ostrelSpacesRootKind,
      compare,
      orderNumberOf: compare.orderNumberOf,
    };
  },
});
