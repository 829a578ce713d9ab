import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import { addHelmRepositoryInjectionToken } from "./contracts.ts";

export const addHelmRepositoryInjectable = getSharedFunction(
  "add-helm-repository",
  addHelmRepositoryInjectionToken,
);
