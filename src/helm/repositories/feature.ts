import { getFeature } from "#core/container/features/feature.ts";
import { addHelmRepositoryInjectable } from "./operations.ts";

/** Lets both processes add repositories. */
export const helmRepositoryOperationsFeature = getFeature({
  id: "helm-repository-operations",
  register: (di) => di.register(addHelmRepositoryInjectable),
});
