/*
 * Keeps a watch open on a cluster's custom resource definitions and refreshes the accessible kinds
 * after changes. Each round lists once to learn the current resource version, then watches from
 * there until the server ends the answer. Rounds repeat after a pause until the signal aborts, the
 * server refuses, or an answer is too large.
 */
import { debounce } from "es-toolkit";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { logInfoInjectionToken, logWarningInjectionToken } from "#core/logging/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { isForTooLargeAnswer, readLimitedText } from "#kube/api/read-answer.ts";
import { readLines } from "#kube/api/read-lines.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { refreshAccessibilityInjectable } from "./refresh-accessibility.ts";

const path = "/apis/apiextensions.k8s.io/v1/customresourcedefinitions";
/**
 * Asks for metadata only, as full definitions carry whole schemas that nobody reads here.
 */
const headers = { accept: "application/json;as=PartialObjectMetadata;g=meta.k8s.io;v=v1" };
const listHeaders = {
  accept: "application/json;as=PartialObjectMetadataList;g=meta.k8s.io;v=v1",
};

/** The server begins to serve a kind shortly after it has told of its definition. */
const timeToServe = 1_500;
const pauseBetweenAnswers = 5_000;

/** Finds out anew what a cluster serves as soon as a kind is defined or removed, for who may see definitions. */
export const followDefinitionsInjectable = getInjectable({
  id: "follow-definitions-of-cluster",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchFromCluster = di.inject(fetchFromClusterInjectionToken, clusterId);
    const refreshAccessibility = di.inject(refreshAccessibilityInjectable, clusterId);
    const delay = di.inject(delayInjectionToken);
    const logInfo = di.inject(logInfoInjectionToken);
    const logWarning = di.inject(logWarningInjectionToken);

    return async (signal: AbortSignal): Promise<void> => {
      // Definitions often come in bursts: twenty within a second lead to one refresh, 1.5 s after
      // the last. Nobody awaits that call, so errors have to be caught inside it.
      const refresh = debounce(
        async () => {
          try {
            await refreshAccessibility(signal);
          } catch (error) {
            if (!signal.aborted) {
              logWarning(`Could not refresh what cluster "${clusterId}" serves`, error);
            }
          }
        },
        timeToServe,
        { signal },
      );

      /** Until the server ends its answer. Gives false where it refuses to tell. */
      const follow = async () => {
        // One item is enough, as only the list's resource version is used.
        const list = await fetchFromCluster(`${path}?limit=1`, { signal, headers: listHeaders });

        // A 503 may pass, so it gives true and another round follows. A 403 or 404 gives false and
        // ends the following.
        if (!list.ok) {
          return list.status >= 500;
        }

        const { metadata } = JSON.parse(await readLimitedText(list)) as {
          readonly metadata: { readonly resourceVersion: string };
        };
        const changes = await fetchFromCluster(
          `${path}?watch=1&resourceVersion=${metadata.resourceVersion}`,
          { signal, headers },
        );

        // What a line says does not matter, only that something has changed.
        for await (const _line of readLines(changes.body ?? new ReadableStream())) {
          refresh();
        }

        return true;
      };

      while (!signal.aborted) {
        try {
          if (!(await follow())) {
            return;
          }
        } catch (error) {
          if (!signal.aborted) {
            logInfo(`The definitions of cluster "${clusterId}" are no longer followed`, error);
          }

          // Another round would most likely meet the same answer.
          if (isForTooLargeAnswer(error)) {
            return;
          }
        }

        // Also follows a normal end, so a server that closes watches at once is not asked without
        // a break.
        await delay(pauseBetweenAnswers, signal);
      }
    };
  },
});
