/*
 * Answers requests for the releases of a cluster, or of one of its namespaces. It first finds the
 * latest revisions by their metadata, then reads the content of those that are new or changed, at
 * most twenty at once. What was read stays in a map that lives as long as the cluster's instance,
 * so a later listing can reuse it.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { type ListedHelmRelease, listHelmReleasesChannel } from "../contracts.ts";
import {
  findLatestRevisionsInjectable,
  readStoredReleaseInjectable,
  type StoredRevision,
  toListedRelease,
  UnreadableRelease,
} from "./stored-releases.ts";

/** So many releases are read at once. */
const concurrency = 20;

/** Lists releases. Only those are read anew that have changed since. */
export const listReleasesInjectable = getInjectable({
  id: "list-releases-of-cluster",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const findLatestRevisions = di.inject(findLatestRevisionsInjectable, clusterId);
    const readStoredRelease = di.inject(readStoredReleaseInjectable, clusterId);
    const logWarning = di.inject(logWarningInjectionToken);
    // Keyed by namespace and release name, as in "shop/web", because two namespaces may use the
    // same name. The mark, such as "uid@123", changes when the secret is edited or replaced by
    // that of a newer revision.
    const known = new Map<string, { readonly mark: string; readonly release: ListedHelmRelease }>();

    const read = withConcurrencyLimit(concurrency)(async (revision: StoredRevision) => {
      const { uid, resourceVersion, namespace, labels } = revision;
      const key = `${namespace}/${labels.name}`;
      const mark = `${uid}@${resourceVersion}`;
      const before = known.get(key);

      if (before?.mark === mark) {
        return before.release;
      }

      const keep = (release: ListedHelmRelease) => {
        known.set(key, { mark, release });

        return release;
      };

      // An unreadable release is kept like others, so it is neither read nor warned about again
      // until its mark changes. After another failure nothing is stored: the release is left out
      // this time and tried again by the next listing.
      try {
        return keep(toListedRelease(revision, await readStoredRelease(revision)));
      } catch (error) {
        logWarning(`Failed to read the helm release "${key}"`, error);

        // Else it may be gone by now.
        return error instanceof UnreadableRelease ? keep(toListedRelease(revision)) : undefined;
      }
    });

    return async (namespace: string | undefined) => {
      const revisions = await findLatestRevisions(namespace);

      return (await Promise.all(revisions.map(read))).filter(isDefined);
    };
  },
});

export const listHelmReleasesListener = getRequestChannelListenerInjectable({
  channel: listHelmReleasesChannel,
  getHandler:
    (di) =>
    ({ clusterId, namespace }) =>
      di.inject(listReleasesInjectable, clusterId)(namespace),
});
