import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { HelmRepository } from "../contracts.ts";

/** All repositories that the user has, with what is known of how to reach them. */
export const getHelmRepositoriesInjectionToken = getInjectionToken2<
  () => () => Promise<readonly HelmRepository[]>
>({ id: "get-helm-repositories", cardinality: "one" })();

/** Has helm download the indexes anew. Those that it can't get stay as they are. */
export const updateHelmRepositoriesInjectionToken = getInjectionToken2<() => () => Promise<void>>({
  id: "update-helm-repositories",
  cardinality: "one",
})();
