/*
 * Makes shared functions of the tokens for adding and refreshing repositories; the main folder's
 * repositories module implements them.
 */
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import {
  addHelmRepositoryInjectionToken,
  refreshHelmRepositoriesInjectionToken,
} from "./contracts.ts";

export const addHelmRepositoryInjectable = getSharedFunction(
  "add-helm-repository",
  addHelmRepositoryInjectionToken,
);

export const refreshHelmRepositoriesInjectable = getSharedFunction(
  "refresh-helm-repositories",
  refreshHelmRepositoriesInjectionToken,
);
