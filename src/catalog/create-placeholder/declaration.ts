/*
 * Declares the placeholder as a leaf whose spec has to name a parent with a non-empty kind and
 * exactly the version of entities used here.
 */
import { z } from "zod";
import { declareEntities } from "#catalog/entities/contracts.ts";
import { entityApiVersion } from "#kube/entities/contracts.ts";
import { createPlaceholderEntityKind } from "./contracts.ts";

export const createPlaceholderEntityDeclarationInjectable = declareEntities(
  "create-placeholder-entity-declaration",
  {
    kind: createPlaceholderEntityKind,
    subKind: "leaf",
    schema: z.object({
      parent: z.object({ kind: z.string().min(1), apiVersion: z.literal(entityApiVersion) }),
    }),
  },
);
