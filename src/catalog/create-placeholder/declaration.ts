import { z } from "zod";
import { getInjectable } from "#core/container/injectable.ts";
import { toValidatingTransformer } from "#core/utilities/values/validation.ts";
import { entityApiVersion, entityDeclarationInjectionToken } from "#kube/entities/contracts.ts";
import { createPlaceholderEntityKind } from "./contracts.ts";

export const createPlaceholderEntityDeclarationInjectable = getInjectable({
  id: "create-placeholder-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: createPlaceholderEntityKind,
    subKind: "leaf" as const,
    transformAndValidateSpec: toValidatingTransformer(
      z.object({
        parent: z.object({ kind: z.string().min(1), apiVersion: z.literal(entityApiVersion) }),
      }),
    ),
  }),
});
