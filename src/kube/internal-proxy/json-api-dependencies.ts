import type { Di } from "#core/container/di.ts";
import { createNodeFetchHeadersInjectionToken } from "#core/fetch/contracts.ts";
import { loggerInjectionToken } from "#core/logging/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import type { JsonApiDependencies } from "#kube/api/json-api.ts";
import { isOfProgramInCluster } from "#kube/api/paths.ts";
import { withinDeadline } from "./answers-of-programs.ts";
import { toLimitedResponse } from "./limited-response.ts";

/** The dependencies of a client that asks for paths of a cluster, in place of addresses. */
export const getJsonApiDependencies = (
  di: Di,
  fetchPath: (path: string, init?: RequestInit) => Promise<Response>,
): JsonApiDependencies => {
  const fetch = (address: string, init?: RequestInit) => {
    const { pathname, search } = new URL(address);

    return fetchPath(pathname + search, init);
  };

  return {
    // Answers of every status pass: the client reads what the server says of a failure.
    fetch: withTryForResult(async (address: string, init?: RequestInit) => {
      const { pathname } = new URL(address);
      const response = await fetch(
        address,
        isOfProgramInCluster(pathname) ? withinDeadline(init) : init,
      );

      return toLimitedResponse(response, { path: pathname, method: init?.method });
    }),
    legacyFetch: fetch,
    createNodeFetchHeaders: di.inject(createNodeFetchHeadersInjectionToken),
    logger: di.inject(loggerInjectionToken),
  };
};
