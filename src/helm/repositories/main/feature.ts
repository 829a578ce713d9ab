/*
 * Registers what the repositories module exports, and names the features that its collaborators
 * come from: file access, the runner of helm, logging, persisted state and the shared operations
 * that it implements. A dependency that the module newly injects belongs in this list.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { helmProgramFeature } from "#helm/program/main/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { persistedStateForMainFeature } from "#storage/persisted-state/main/feature.ts";
import { helmRepositoryOperationsFeature } from "../feature.ts";
import * as repositories from "./repositories.ts";

/** Keeps the repositories of charts, as helm has them. */
export const helmRepositoriesMainFeature = getFeature({
  id: "helm-repositories-main",
  register: (di) => registerInjectablesFromModules(di, [repositories]),
  dependencies: [
    fsMainFeature,
    helmProgramFeature,
    helmRepositoryOperationsFeature,
    loggerFeature,
    persistedStateForMainFeature,
  ],
});
