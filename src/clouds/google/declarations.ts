/*
 * Declares the entity kinds under which Google Cloud appears in the catalog. The root and the
 * projects are folders, while the placeholder is a leaf that holds nothing.
 */
import { declareEntities } from "#catalog/entities/contracts.ts";
import {
  gkeAddProjectPlaceholderKind,
  gkeProjectKind,
  gkeProjectSpecSchema,
  gkeRootKind,
} from "./contracts.ts";

export const gkeRootEntityDeclarationInjectable = declareEntities("gke-root-entity-declaration", {
  kind: gkeRootKind,
  subKind: "folder",
  orderNumber: 250,
});

/**
 * Parsing with this schema gives a spec without `auth` the state "ok".
 */
export const gkeProjectEntityDeclarationInjectable = declareEntities(
  "gke-project-entity-declaration",
  {
    kind: gkeProjectKind,
    subKind: "folder",
    schema: gkeProjectSpecSchema,
  },
);

export const gkeAddProjectPlaceholderEntityDeclarationInjectable = declareEntities(
  "gke-add-project-placeholder-entity-declaration",
  {
    kind: gkeAddProjectPlaceholderKind,
    subKind: "leaf",
  },
);
