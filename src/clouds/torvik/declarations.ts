/*
 * Declares the two Torvik entity kinds to the catalog: a folder as the root and a leaf as the
 * placeholder.
 */
import { declareEntities } from "#catalog/entities/contracts.ts";
import { torvikAddClusterPlaceholderKind, torvikRootKind } from "./contracts.ts";

export const torvikRootEntityDeclarationInjectable = declareEntities(
  "torvik-root-entity-declaration",
  {
    kind: torvikRootKind,
    subKind: "folder",
    orderNumber: 300,
  },
);

/**
 * A leaf, unlike the root, and declared without an order number.
 */
export const torvikAddClusterPlaceholderEntityDeclarationInjectable = declareEntities(
  "torvik-add-cluster-placeholder-entity-declaration",
  {
    kind: torvikAddClusterPlaceholderKind,
    subKind: "leaf",
  },
);
