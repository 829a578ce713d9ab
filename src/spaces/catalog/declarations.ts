import { z } from "zod";
import {
  mapComparatorInjectionToken,
  sortChildrenHandlerRegistrationInjectionToken,
} from "#catalog/entities/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { toValidatingTransformer } from "#core/utilities/values/validation.ts";
import { entityApiVersion, entityDeclarationInjectionToken } from "#kube/entities/contracts.ts";
import { ostrelSpaceInvitationKind, ostrelSpaceKind, ostrelSpacesRootKind } from "./contracts.ts";

const text = z.string().optional();

export const rootDeclarationInjectable = getInjectable({
  id: "ostrel-spaces-root-entity-descriptor",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: ostrelSpacesRootKind,
    subKind: "folder" as const,
    orderNumber: 20,
    transformAndValidateSpec: result.ok,
  }),
});

export const spaceDeclarationInjectable = getInjectable({
  id: "ostrel-spaces-space-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: ostrelSpaceKind,
    subKind: "folder" as const,
    transformAndValidateSpec: toValidatingTransformer(
      z.object({
        description: text,
        displayName: text,
        createdAt: z.iso.datetime({ offset: true }),
        updatedAt: z.iso.datetime({ offset: true }).optional(),
        createdById: text,
        website: text,
      }),
    ),
  }),
});

export const invitationDeclarationInjectable = getInjectable({
  id: "ostrel-spaces-space-invitation-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: ostrelSpaceInvitationKind,
    subKind: "leaf" as const,
    transformAndValidateSpec: toValidatingTransformer(
      z.object({
        spaceId: text,
        spaceName: text,
        spaceDescription: text,
        kind: text,
        createdById: text,
        createdAt: text,
        updatedAt: text,
        state: text,
      }),
    ),
  }),
});

export const sortSpacesInjectable = getInjectable({
  id: "sort-cohesa-children",
  injectionToken: sortChildrenHandlerRegistrationInjectionToken,
  instantiate: (di) => {
    const compare = di.inject(mapComparatorInjectionToken)(new Map([["create-placeholder", 0]]));

    return {
      apiVersion: entityApiVersion,
      kind: ostrelSpacesRootKind,
      compare,
      orderNumberOf: compare.orderNumberOf,
    };
  },
});
